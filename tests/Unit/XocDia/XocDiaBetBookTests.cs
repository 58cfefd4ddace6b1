using Korval.Games.XocDia;

namespace Korval.Tests.XocDia;

/// <summary>Tests which bets the client counts as placed, whatever the order in which requests and decisions of the server meet.</summary>
public sealed class XocDiaBetBookTests
{
    /// <summary>
    /// In the steps, "+1:5" requests a bet of 5 units on gate 1, "x1:5" does so to repeat an earlier bet, and "-" requests all bets back.
    /// The server announces "ok 1:5" and "ok -", and "end" ends the match. The result contains the placed and the expected bets, as the
    /// player would repeat them, and how often the player is informed about ignored bets.
    /// </summary>
    [Theory]
    [InlineData("+1:5, +0:1, ok 1:5", "1:5 | 1:5 0:1 | 0")]
    [InlineData("+1:5, +0:1, ok 0:1", "0:1 | 0:1 | 1")] // the server has skipped the first bet
    [InlineData("ok 1:5", "1:5 | 1:5 | 0")] // a bet from before a reconnect
    [InlineData("+1:5, ok 1:5, -, +0:1", "1:5 | 0:1 | 0")]
    [InlineData("+1:5, ok 1:5, -, +0:1, ok 0:1", "0:1 | 0:1 | 0")] // the bet is announced only after the withdrawal
    [InlineData("+1:5, ok 1:5, -, +0:1, ok -", " | 0:1 | 0")]
    [InlineData("+1:5, -, +0:1, ok 0:1", "0:1 | 0:1 | 0")] // the skipped bet no longer matters after the withdrawal
    [InlineData("+1:5, ok 1:5, +0:1, end", "1:5 | 1:5 | 1")]
    [InlineData("+1:5, ok 1:5, +0:1, -, end", " |  | 0")]
    [InlineData("+1:15, ok 1:15, x1:15, ok 1:15, +1:5, ok 1:5", "1:20 | 1:20 | 0")]
    [InlineData("+1:15, ok 1:15, x1:15", "1:15 | 1:15 | 0")] // above 20 units, the repeated part does not count
    [InlineData("x1:30, ok 1:30", "1:30 | 1:30 | 0")]
    public void Decisions_of_the_server_also_decide_earlier_requests(string steps, string expected)
    {
        int ignoredBetCount = 0;
        BetBook book = new(onBetIgnored: () => ignoredBetCount++);
        foreach (string step in steps.Split(", "))
        {
            switch (step)
            {
                case "-":
                    book.AddRequest(new WithdrawBetsRequest(hidesBets: true));
                    break;
                case "ok -":
                    book.RemovePlacedBets();
                    break;
                case "end":
                    book.Close();
                    break;
                case ['o', 'k', ..]:
                    (int placedGate, int placedUnits) = ReadBet(step[3..]);
                    book.AddPlacedBet(placedGate, placedUnits);
                    break;
                default:
                    (int gate, int units) = ReadBet(step[1..]);
                    book.AddRequest(new PlaceBetRequest(gate, units, isRepeated: step[0] == 'x'));
                    break;
            }
        }

        Assert.Equal(expected, $"{Format(book.PlacedBets)} | {Format(book.ExpectedBets)} | {ignoredBetCount}");

        static (int Gate, int Units) ReadBet(string text) => (text[0] - '0', int.Parse(text[2..]));
        static string Format(IEnumerable<PlaceBetRequest> bets) => string.Join(' ', BetBook.GetUnitsToRepeat(bets).Select(static bet => $"{bet.Key}:{bet.Value}"));
    }
}
