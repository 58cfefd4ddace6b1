namespace Korval.Common;

public interface IReports
{
    /// <summary>A report of a player, a message to him, or feedback to those who run the portal.</summary>
    void openReportPanel(long playerId, bool report, bool feedback = false, string player = "");
}
