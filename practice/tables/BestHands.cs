using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The event "Vua bài đẹp" (king of beautiful hands). Players show their cards, and the server stores their best hand of the day.
/// </summary>
public static class BestHands
{
    private const string RulesCommand = "BAIDEP.THELE";

    /// <summary>The standard command table has no numbers for these commands, so the practice server defines its own.</summary>
    public static IReadOnlyDictionary<string, int> CommandNumbers { get; } = new Dictionary<string, int>
    {
        [RulesCommand] = 2_000,
        ["MAUBINH.BAIDEP"] = 2_001,
        ["PHOM.BAIDEP"] = 2_002,
        ["TLMN.BAIDEP"] = 2_003,
        ["POKER.BAIDEP"] = 2_004,
        ["XITO.BAIDEP"] = 2_005,
    };

    private sealed class Finest
    {
        public DateOnly Day { get; set; }

        /// <summary>The value of the best hand in each game, by game code.</summary>
        public Dictionary<string, int> Hands { get; init; } = [];
    }

    internal static void RegisterCommands(PracticeServer server)
    {
        foreach (string command in CommandNumbers.Keys.Where(server.Commands.Has))
        {
            server.OnPlayerCommand(command, command == RulesCommand ? SendRules : (session, _) => RateHand(session, command));
        }
    }

    private static void SendRules(Session session, IncomingMessage request) => session.Reply(RulesCommand, static reply => reply
        .WriteInt(2)
        .WriteString("Đang có bài đẹp trên tay? Bấm Vua bài đẹp để khoe: năm lá đẹp nhất của bạn được chấm như bài xì tố, từ đôi đến thùng phá sảnh.\n\n")
        .WriteString("Mỗi game nhớ bài đẹp nhất của bạn trong ngày. Chỉ có tiếng thơm, không có thưởng."));

    private static void RateHand(Session session, string command)
    {
        PracticeServer server = session.Server;
        if (server.TableManager.TableOf(session) is not { } table || table.HandOf(session) is not { Length: > 0 } cards)
        {
            throw new RefusedException("Bạn chưa có bài trên tay.");
        }

        HandRank hand = cards.Length < 5 ? HandRank.Of(cards) : HandRank.BestOf(cards, new Card[5]);
        Finest bestHands = server.Accounts.GetData<Finest>(session.Player);
        if (bestHands.Day != server.Today)
        {
            bestHands.Hands.Clear();
            bestHands.Day = server.Today;
        }

        HandRank previousBest = new(bestHands.Hands.GetValueOrDefault(table.Settings.Game.Code));
        bestHands.Hands[table.Settings.Game.Code] = Math.Max(previousBest.Value, hand.Value);
        session.Reply(command, reply => reply.WriteString(previousBest > hand
            ? $"{hand.Name}. Hôm nay bạn đã có bài đẹp hơn: {previousBest.Name}."
            : $"{hand.Name}! Đây là bài đẹp nhất của bạn hôm nay."));
    }
}
