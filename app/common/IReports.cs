namespace Korval.Common;

public interface IReports
{
    /// <summary>Opens the panel in which the player writes to the portal or to another player.</summary>
    /// <param name="report">True to report the player, false to send them a message.</param>
    /// <param name="feedback">True to send feedback to the portal. The player's id and name are not used then.</param>
    void openReportPanel(long playerId, bool report, bool feedback = false, string player = "");
}
