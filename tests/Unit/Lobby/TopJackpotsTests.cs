/*
 * Tests the drawer that lists the jackpots of the games for one bet at a time, opened by a
 * floating button in the lobby. Open scripts the server's reply, logs in and opens the drawer, and
 * Rows reads back what is visible. The tests that need a moving jackpot or just the button skip
 * Open and use the practice server's own jackpots.
 */
using Korval.Look;

namespace Korval.Tests.Lobby;

public sealed class TopJackpotsTests : LobbyFixture
{
    /// <summary>
    /// Children that are switched off are skipped, so rows kept for another bet do not count.
    /// </summary>
    private string[] Rows => [.. Host.Find("drawer/rows/content").Children.Where(static row => row.Active)
        .Select(static row => $"{row.Get<Label>("name").Text} {row.Get<Label>("jackpot/amount").Text}")];

    /// <summary>
    /// The reply holds, for each game, its key, the number of pairs and then pairs of bet and
    /// jackpot. "war" has 7,000 at bet 100 and 900,000 at bet 10,000. The odd bet 77 and the key
    /// "unknown" must not produce rows.
    /// </summary>
    private void Open()
    {
        Client.Server.OnPlayerCommand("MINIGAME.GET_POT_ALL", static (session, _) => session.Reply("MINIGAME.GET_POT_ALL", reply => reply.WriteByte(4)
            .WriteString("war").WriteByte(2).WriteInt(100).WriteInt(7_000).WriteInt(10000).WriteInt(900_000)
            .WriteString("rozorez").WriteByte(3).WriteInt(100).WriteInt(9_000).WriteInt(10000).WriteInt(12_345_678).WriteInt(77).WriteInt(5)
            .WriteString("unknown").WriteByte(1).WriteInt(10000).WriteInt(99_000_000)
            .WriteString("hoaqua").WriteByte(2).WriteInt(100).WriteInt(9_500).WriteInt(10000).WriteInt(1)));
        LogIn();
        Host.Click("floating/jackpots");
        Host.Advance(1.1);
    }

    [Fact]
    public void The_jackpot_drawer_lists_existing_jackpots_from_highest_to_lowest()
    {
        Open();
        // The drawer starts with the 10,000 bet. The jackpot of 1 for "hoaqua" is left out there,
        // but its 9,500 comes first at bet 100.
        Assert.Equal(["Tây du ký 12,345,678", "War 900,000"], Rows);
        Host.Click("drawer/tab0");
        Host.Advance(0.1);
        Assert.Equal(["Đại chiến hoa quả 9,500", "Tây du ký 9,000", "War 7,000"], Rows);
        Host.Click("drawer/tab1");
        Host.Advance(0.1);
        Assert.Empty(Rows);
        Assert.True(Host.Find("drawer/empty").ActiveInTree);
    }

    [Fact]
    public void Opening_the_jackpot_drawer_closes_the_chat()
    {
        Client.Panels.IsOpen = true;
        Open();
        Assert.False(Client.Panels.IsOpen);
    }

    [Fact]
    public void The_jackpot_drawer_switches_to_the_next_bet_every_ten_seconds()
    {
        Open();
        Tabs bets = Host.Find("drawer/bets").Get<Tabs>();
        Host.Advance(5);
        Host.Click("drawer/tab2");
        Host.Advance(15);
        Assert.Equal(2, bets.SelectedIndex); // the pointer is still over the drawer
        // Fifteen seconds have passed since the click, so the switch is overdue and happens as
        // soon as the pointer leaves. Ten seconds later the selection wraps from the last tab, 3,
        // to 0.
        Host.Engine.Input.Move(new(10, 10));
        Host.Advance(0.1);
        Assert.Equal(3, bets.SelectedIndex);
        Host.Advance(10);
        Assert.Equal(0, bets.SelectedIndex);
    }

    [Fact]
    public void Jackpot_rows_count_up_to_the_exact_amount()
    {
        Client.Server.Jackpots.AddToJackpot("rozorez", 10000, 100_000_000); // makes this jackpot the highest
        LogIn();
        Host.Click("floating/jackpots");
        Host.Advance(1.1);
        Client.Server.Jackpots.AddToJackpot("rozorez", 10000, 12_345_679);
        // The expected text is built from the server's current jackpot at each check, so the row
        // has to end on the exact figure and not on a rounded step of the count.
        Host.AdvanceUntil(() => Rows[0] == $"Tây du ký {Client.Server.Jackpots["rozorez", 10000]:N0}", 9);
    }

    [Fact]
    public void A_dragged_jackpot_button_still_opens_the_drawer()
    {
        LogIn();
        Node button = Host.Find("floating/jackpots");
        Host.Drag(TestHost.GetCentre(button), new(-300, 2000));
        // The drag aims far outside, and the button must stop 62 units from the left and bottom
        // edges of a canvas 960 high. The release must not count as a click either.
        Assert.True(System.Numerics.Vector2.Distance(button.CanvasPosition, new(62, 960 - 62)) < 3, "The button is not completely on the canvas.");
        Assert.False(Host.Find("drawer").Active);

        Host.Drag(TestHost.GetCentre(button), new(300, 300));
        Host.Click(button);
        Host.Advance(1.1);
        Assert.True(Host.Find("drawer").Active);
        Host.Click(button);
        Host.Click(button); // reopens the drawer while it closes
        Host.Advance(1.1);
        Host.Click("drawer/close");
        Host.Advance(1.1);
        Assert.False(Host.Find("drawer").Active);
    }
}
