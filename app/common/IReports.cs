namespace Korval.Common;

public interface IReports
{
    /// <summary>Opens the panel in which the player writes to the portal or to another player.</summary>
    /// <param name="reportsPlayer">True to report the player, false to send them a message.</param>
    /// <param name="isFeedback">True to send feedback to the portal. In this case, the id and name of the player are ignored.</param>
    void openReportPanel(long playerId, bool reportsPlayer, bool isFeedback = false, string playerName = "");
}
