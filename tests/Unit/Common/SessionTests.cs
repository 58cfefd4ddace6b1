/*
 * Checks the data that outlives a single window: balances, jackpots, the look of a player and the
 * lists of best wins. The tests of events tie their handlers to a component shown on the test
 * host, since a subscription lasts until its owner is destroyed. The other tests pass values or
 * lines of text straight to the readers.
 */
using Korval.Common;
using Korval.MiniGames;
using Korval.Net;

namespace Korval.Tests.Common;

public sealed class SessionTests : IDisposable
{
    private readonly TestHost host = new();
    private readonly SessionData session = new();

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Does nothing itself; it lends its lifetime to the subscriptions.
    /// </summary>
    private sealed class Listener : Component;

    private Listener ShowListener()
    {
        Listener listener = new();
        host.Show(new("listener", Box.FillParent, listener));
        return listener;
    }

    [Fact]
    public void Balance_updates_are_ignored_until_a_component_listens()
    {
        // Nobody listens yet, so the 500 is dropped and does not turn up later as the previous
        // balance either.
        session.UpdateBalance("chip", 500);
        Assert.Equal(0, session.chipBalance);

        List<string> changedCurrencies = [];
        Listener listener = ShowListener();
        session.BalanceChanged.Listen(listener.UntilDestroyed, changedCurrencies.Add);
        session.UpdateBalance("chip", 200);
        // Three billion exceeds the range of int, so the balance has to be a long. The previous
        // balance is then the 200 from the line before.
        session.UpdateBalance("chip", 3_000_000_000);
        session.UpdateBalance("man", 7);
        session.UpdateBalance("other", 9);
        Assert.Equal((3_000_000_000, 200, 7), (session.chipBalance, session.previousChipBalance, session.manBalance));
        Assert.Equal(["chip", "chip", "man", "other"], changedCurrencies);

        listener.Node.Destroy();
        Assert.Equal(0, session.BalanceChanged.ListenerCount);
    }

    [Fact]
    public void Jackpot_listeners_are_called_after_all_amounts_have_changed()
    {
        // The layout is the number of games, then for each game its name, its number of pots and a
        // pair of bet and amount for each pot.
        IncomingMessage pots = new(new OutgoingRequest("MINIGAME.POT_CHANGED").WriteByte(2)
            .WriteString("caothap").WriteByte(1).WriteInt(100).WriteInt(5_000)
            .WriteString("minipoker").WriteByte(2).WriteInt(100).WriteInt(7_000).WriteInt(1_000).WriteInt(90_000).ToBytes(CommandTable.Standard));
        List<long> amounts = [];
        Listener listener = ShowListener();
        Jackpots jackpots = new();
        listener.Node.Add(jackpots);
        // Asks for the pot that comes last in the message. Were listeners called while reading,
        // this one would be called before the 90,000 had arrived.
        jackpots.Changed.Listen(listener.UntilDestroyed, updatedJackpots => amounts.Add(updatedJackpots.GetAmount("minipoker", 1_000)));
        jackpots.Changed.Listen(listener.UntilDestroyed, updatedJackpots => amounts.Add(updatedJackpots.GetAmount("caothap", 100)));
        jackpots.Read(pots);
        Assert.Equal([90_000, 5_000], amounts);
        Assert.Null(jackpots.Find("caothap", 1_000));
    }

    [Theory]
    [InlineData(25, "Mình là girl, nhường mình Phỏm nha :v")]
    [InlineData(-5, "Mình là girl, nhường mình Phỏm nha :v")]
    [InlineData(40, "Nó đang đến, cái lạnh của mùa đông...")]
    public void Every_player_id_has_a_status_line_and_an_avatar(long id, string line)
    {
        Assert.Equal(line, SessionData.GetStatusLine(id));
        Assert.NotNull(host.Engine.Pictures.Art.Load(Avatars.GetPictureName(id)));
        // The id lies beyond 32 bits. Its low half is 47, and its picture must be the same as that
        // of 17.
        Assert.Equal(Avatars.GetPictureName(17), Avatars.GetPictureName(AppUtil.AvatarImageName(47 + (1L << 32))));
    }

    [Fact]
    public void Best_wins_are_parsed_from_the_formats_of_all_games()
    {
        // Both readers get this one line and differ: BestWin turns the dash before the hour into a
        // space and reports no jackpot, while the reader of AutoChess keeps the dash and reports
        // one.
        const string Line = "12/05-20:15|havy|100|50000|True|true";
        Assert.Equal(new("havy", "12/05 20:15", "100", "50000", IsBigWin: true, IsJackpot: false), BestWin.Read(Line));
        Assert.Equal(new("havy", "12/05-20:15", "100", "50000", IsBigWin: true, IsJackpot: true), Korval.Games.AutoChess.AutoChessBestWinReader.Read(Line));
        Assert.Equal("12-05 20:15", BestWin.Read(Line.Replace("12/05-", "12-05 "))!.TimeStamp);
        // A line with too few fields gives null. The line after it is complete, but is neither a
        // big win nor a jackpot, so the stricter reader gives null as well.
        Assert.Null(BestWin.Read("12/05|havy"));
        Assert.Null(BestWin.ReadJackpotOrBigWin("12/05|havy|100|500|false|false"));
    }
}
