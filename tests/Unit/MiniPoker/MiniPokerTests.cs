/*
 * Checks how the Mini Poker window shows spins, wins, jackpots and faults when the test dictates
 * what the server answers. The constructor replaces the handler of the spin command: it notes the
 * bet in requestedBets and then calls sendReply, which a test swaps before it spins. After a
 * click, time must be moved on with Advance or AdvanceUntil before the reels, banners and buttons
 * reach the state to check. The last test needs no window and compares the naming of hands with
 * the choice of highlighted cards.
 */
using Korval.Games.MiniPoker;
using Korval.Look;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.MiniPoker;

/// <summary>Tests the window of Mini Poker with prepared replies of the server.</summary>
public sealed class MiniPokerTests : IDisposable
{
    private const string WindowPath = "Windows/minipoker/window/";
    /// <summary>
    /// Codes of the five cards in reel order. The codes at positions 0, 1 and 3 (10, 49 and 36) all
    /// leave 10 when divided by 13, and these are the positions the win test expects to be
    /// highlighted.
    /// </summary>
    private static readonly int[] threeJacks = [10, 49, 16, 36, 47];

    private readonly TestClient client = TestClient.CreateFullClient();
    private readonly List<int> requestedBets = [];
    private Action<Session> sendReply = static player => SendSpinReply(player, "Sám cô", winAmount: 600);

    public MiniPokerTests()
    {
        client.LogIn();
        client.Server.OnPlayerCommand("MINIPOKER.START", (player, request) =>
        {
            // Noted before the reply is made, so a spin that is refused or never answered is
            // counted too.
            requestedBets.Add(request.ReadInt());
            sendReply(player);
        });
        client.Games.OpenWindow("minipoker");
        Host.Advance(0.5);
    }

    private TestHost Host => client.Host;
    private Button Spin => Host.Find(WindowPath + "spin").Get<Button>();
    private ReelSet Reels => Host.Find(WindowPath + "reels").Get<ReelSet>();
    private bool IsWindowOpen => Host.Find("Windows/minipoker").Active;

    /// <summary>
    /// The fields must be written in the order in which the window reads them. The cards are the
    /// same whatever name or amount is passed, and no winning positions are sent, so the highlights
    /// have to come from the cards themselves.
    /// </summary>
    private static void SendSpinReply(Session player, string handName = "", int winAmount = 0, bool isJackpot = false, bool isBigWin = false) =>
        player.Reply("MINIPOKER.START", reply => reply.WriteByteList(threeJacks).WriteInt(0).WriteString(handName).WriteBool(isJackpot).WriteBool(isBigWin).WriteInt(winAmount).WriteLong(0));

    private string GetText(string path) => Host.Find(WindowPath + path).Get<Label>().Text;

    public void Dispose() => client.Dispose();

    [Fact]
    public void Selecting_a_bet_plays_only_one_sound()
    {
        List<string> playedSounds = [];
        // Subscribed only now, so that sounds from opening the window do not count.
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        Host.Click(WindowPath + "bets/tab1");
        Assert.Equal(["sl7_click"], playedSounds);
    }

    [Fact]
    public void A_win_shows_the_name_of_the_poker_hand_and_highlights_its_cards()
    {
        Host.Click(WindowPath + "bets/tab1");
        Host.Click(WindowPath + "spin");
        Host.Click(WindowPath + "close");
        Host.Advance(4);
        Assert.True(IsWindowOpen); // the click on the close button had no effect, because the reels were spinning
        Assert.Equal([1_000], requestedBets);
        Assert.Equal(threeJacks, Reels.Symbols);
        Assert.Equal(("Sám cô", "+600"), (GetText("result/text"), GetText("result/gold")));
        Assert.Equal([true, true, false, true, false], Enumerable.Range(0, 5).Select(card => Reels.FindWinningSymbol(card) != null));
        Host.Click(WindowPath + "close");
        Host.Advance(0.5);
        Assert.False(IsWindowOpen);
    }

    [Fact]
    public void A_jackpot_that_is_also_a_big_win_shows_both_banners()
    {
        sendReply = static player => SendSpinReply(player, "Thùng phá sảnh lớn", 5_000_000, isJackpot: true, isBigWin: true);
        Host.Click(WindowPath + "automatic");
        List<string> titles = [];
        // Samples the banner every 0.1 seconds for 20 seconds and keeps each title once, in order
        // of appearance. A single check at the end could not show that both banners came, nor
        // which was first.
        for (int i = 0; i < 200; i++)
        {
            Host.Advance(0.1);
            if (Host.Find(WindowPath + "win").Active && GetText("win/title") is var title && !titles.Contains(title))
            {
                titles.Add(title);
            }
        }

        Assert.Equal(["NỔ HŨ", "THẮNG LỚN"], titles);
        Assert.Single(requestedBets);
        Assert.False(Spin.Waiting);
        Assert.Equal(ButtonColour.Blue, Host.Find(WindowPath + "automatic").Get<ButtonLook>().Colour);
    }

    [Fact]
    public void The_jackpot_banner_stays_until_the_next_spin()
    {
        sendReply = static player => SendSpinReply(player, winAmount: 5_000_000, isJackpot: true);
        Host.Click(WindowPath + "spin");
        Host.Advance(1);
        // Minimised in the middle of the spin for far longer than a spin lasts. Afterwards the
        // spin must still end within four seconds and show its banner.
        Host.Engine.IsWindowMinimised = true;
        Host.Advance(20);
        Host.Engine.IsWindowMinimised = false;
        Host.AdvanceUntil(() => !Spin.Waiting, maxSeconds: 4);
        Host.Advance(5);
        Assert.True(Host.Find(WindowPath + "win").Active);
        Host.Click(WindowPath + "spin");
        // No time is moved on after the click, so the banner must vanish with the press itself and
        // not with the reply.
        Assert.False(Host.Find(WindowPath + "win").Active);
    }

    [Fact]
    public void A_click_closes_the_jackpot_banner_only_after_the_amount_has_counted_up()
    {
        sendReply = static player => SendSpinReply(player, winAmount: 5_000_000, isJackpot: true);
        Host.Click(WindowPath + "spin");
        Node win = Host.Find(WindowPath + "win");
        Host.AdvanceUntil(() => win.Active);
        Host.ClickAt(TestHost.GetCentre(win));
        string shownAmount = "";
        // Remembers the amount in each frame while the banner is up, so the value left over is the
        // last one the player saw. Had the early click closed the banner, it would be less than
        // 5,000,000.
        for (; win.Active; Host.RunFrame())
        {
            shownAmount = GetText("win/sum/amount");
        }

        Assert.Equal("5,000,000", shownAmount);
    }

    [Theory]
    [InlineData("refused")]
    [InlineData("short")]
    [InlineData("few cards")]
    public void The_window_can_be_closed_after_a_refused_or_malformed_reply(string fault)
    {
        client.Host.AllowsInvalidFrames = fault == "short";
        // Three ways to fail: the handler throws, the reply stops after the cards, or it has all
        // its fields but only two cards. Only the second breaks off in the middle of reading, so
        // only that case allows invalid frames.
        sendReply = fault switch
        {
            "refused" => static _ => throw new RefusedException("Hệ thống đang bận."),
            "short" => static player => player.Reply("MINIPOKER.START", static reply => reply.WriteByteList([1, 2, 3, 4, 5])),
            _ => static player => player.Reply("MINIPOKER.START", static reply => reply.WriteByteList([7, 99]).WriteInt(0).WriteString("").WriteByte(0).WriteByte(0).WriteInt(0).WriteLong(0)),
        };
        Host.Click(WindowPath + "spin");
        Host.Advance(4);
        Assert.True(Reels.IsStopped);
        Assert.False(Spin.Waiting);
        client.Host.PressKey(Key.Escape); // closes the message box
        Host.Advance(0.3);
        Host.Find(WindowPath + "close").Get<Button>().Click();
        Host.Advance(0.5);
        Assert.False(IsWindowOpen);
    }

    [Fact]
    public void A_bet_selected_during_a_spin_applies_to_the_next_spin()
    {
        Host.Click(WindowPath + "spin");
        Host.Advance(0.5);
        Host.Click(WindowPath + "bets/tab1");
        Host.AdvanceUntil(() => !Spin.Waiting);
        Host.Click(WindowPath + "spin");
        Host.Advance(0.5);
        // The first request went out with the old bet of 100; the tab chosen while the reels were
        // turning shows only in the second.
        Assert.Equal([100, 1_000], requestedBets);
    }

    [Theory]
    [InlineData("minipoker")]
    [InlineData("minipoker_v2")]
    public void An_exit_event_from_the_server_allows_closing_the_window_during_a_spin(string code)
    {
        // With no reply the spin stays open, so the exit event is what makes the close button work
        // again.
        sendReply = static _ => { };
        Host.Click(WindowPath + "spin");
        Host.Advance(1);
        client.Connection!.Session!.SendEvent("GAME.EXIT", message => message.WriteByte(0).WriteLong(0).WriteString(code));
        Host.Advance(0.1);
        Host.Click(WindowPath + "close");
        Host.Advance(0.5);
        Assert.False(IsWindowOpen);
    }

    [Theory]
    [InlineData("10♥ J♥ Q♥ K♥ A♥", "Thùng phá sảnh lớn", "01234")]
    [InlineData("A♠ 2♠ 3♠ 4♠ 5♠", "Thùng phá sảnh", "01234")]
    [InlineData("7♠ 7♥ 2♣ 7♦ 7♣", "Tứ quý", "0134")]
    [InlineData("K♠ 5♥ K♣ 5♦ K♦", "Cù lũ", "01234")]
    [InlineData("2♦ 9♦ J♦ 4♦ K♦", "Thùng", "01234")]
    [InlineData("A♠ K♥ Q♥ 10♦ J♣", "Sảnh", "01234")]
    [InlineData("Q♠ K♥ A♥ 2♦ 3♣", "", "")]
    [InlineData("3♠ 9♥ 3♣ 3♦ K♦", "Sám cô", "023")]
    [InlineData("4♠ 9♥ 9♣ 4♦ K♦", "Hai đôi", "0123")]
    [InlineData("A♠ 9♥ 2♣ A♦ K♦", "Đôi J trở lên", "03")]
    [InlineData("10♠ 9♥ 2♣ 10♦ K♦", "", "")]
    public void Each_poker_hand_has_the_right_name_and_highlighted_cards(string cards, string name, string highlightedCards)
    {
        // The same cards go through two pieces of code: MiniPokerHand names the hand, PokerHand
        // finds the positions from the card codes. In "7♠ 7♥ 2♣ 7♦ 7♣" the odd card is at position
        // 2, which gives "0134". The rows also fix the limits: an ace may begin or end a straight
        // but not stand inside one, and a pair of tens wins nothing.
        Card[] hand = [.. cards.Split(' ').Select(Card.Parse)];
        Assert.Equal(name, MiniPokerHand.Of(hand).Name);
        // A hand without a name wins nothing, so its positions are not compared.
        if (name.Length > 0)
        {
            Assert.Equal(highlightedCards, string.Concat(PokerHand.FindWinningIndexes([.. hand.Select(static card => card.Code)])));
        }
    }
}
