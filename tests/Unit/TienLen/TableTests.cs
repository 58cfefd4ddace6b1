/*
 * Checks what a card table does whatever the game: seating, owner, balances, countdown, title,
 * profile cards and chat bubbles. The server numbers its places by slot, but a player sees himself
 * at seat 0 and the others in order after him, so many tests compare slots with seats. Open logs
 * in, registers the game and builds a TableScript with the guests before the scene loads, because
 * the table asks for its data on opening. Tests that need an odd table do these steps by hand and
 * change the script or the session in between.
 */
using Korval.Games.TienLen;
using Korval.Look;

namespace Korval.Tests.TienLen;

/// <summary>What all card tables share, seen at the Tiến Lên table.</summary>
public sealed class TableTests : IDisposable
{
    /// <summary>
    /// Slot, name and Gold, with slot 3 as the owner. The array is shared by the tests, so they
    /// vary a guest with a copy made by "with".
    /// </summary>
    private static readonly Guest[] four = [new(0, "ca", 100), new(1, "tom", 200), new(2, "maytrang", 1_234_567), new(3, "cua", 400, Owner: true)];
    private readonly TestClient client = new();

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    /// <summary>
    /// A mySlot of -1 opens the table for a watcher. The script must know its guests before
    /// script.Open, which is why both steps are kept together here.
    /// </summary>
    private (TableScript Script, TLMNControler Table) Open(int mySlot, params Guest[] guests)
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        TableScript script = new(client, mySlot, guests);
        return (script, script.Open("TLMN").Get<TLMNControler>());
    }

    private static string[] Names(TLMNControler table) => [.. table.Seats.Select(seat => seat.Player?.userName ?? "-")];

    [Theory]
    [InlineData(2, "maytrang cua ca tom")]
    [InlineData(-1, "ca tom maytrang cua")]
    public void Seats_follow_the_own_slot(int mySlot, string expected)
    {
        (_, TLMNControler table) = Open(mySlot, [new(-1, "nobody", 1), .. four, new(9, "stray", 1)]);
        Assert.Equal(expected.Split(' '), Names(table));
    }

    [Fact]
    public void Odd_states_cost_no_players()
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        // Neither the empty list of states nor the unknown current one may stop the table from
        // seating its players. A state that was not listed can still be entered later.
        TableScript script = new(client, 2, four) { States = [], State = "unheard of" };
        TLMNControler table = script.Open("TLMN").Get<TLMNControler>();
        Assert.Equal(4, table.Seats.Count(seat => seat.Player != null));
        script.EnterState("viewTable");
        Assert.Equal("viewTable", table.CurrentState?.name);
    }

    [Fact]
    public void Everybody_moves_when_a_watcher_sits_down()
    {
        (TableScript script, TLMNControler table) = Open(-1, four[0], four[1], four[3]);
        script.SetTurn(3, 20);
        // While watching, slot 3 was at seat 3. Now the own slot is 2, so it moves to seat 1, and
        // the running clock and the owner's sign must move with it.
        script.SitDown(four[2]);
        Assert.Equal(["maytrang", "cua", "ca", "tom"], Names(table));
        Assert.Equal([false, true, false, false], table.Seats.Select(seat => seat.Node.Get<ProgressRing>("ring").RemainingSeconds > 0));
        Assert.Equal([false, true, false, false], table.Seats.Select(seat => seat.Node.Find("owner")!.Active));

        // Slot 0 is at seat 2 by now, so the sign must appear there and stay through the balance
        // change and the new arrival.
        script.Push("OWNER_CHANGED", note => note.WriteByte(0));
        table.balanceChanged(3, 5, 5); // the old owner's Gold does not make him owner again
        script.SitDown(four[1]);
        Assert.Equal([false, false, true, false], table.Seats.Select(seat => seat.Node.Find("owner")!.Active));

        script.Leave(3);
        Assert.Equal(["maytrang", "-", "ca", "tom"], Names(table));

        script.Leave(0);
        // Ownership belongs to the player, not to the slot: whoever takes the empty place gets no
        // sign.
        script.SitDown(four[0]); // in the owner's old place
        Assert.DoesNotContain(true, table.Seats.Select(seat => seat.Node.Find("owner")!.Active));
    }

    [Fact]
    public void A_cut_link_is_told_once_though_the_table_was_still_to_come()
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        TableScript script = new(client, 0, four);
        // Leaves the request for the table data open, so the link breaks while the table is still
        // waiting for it. The 10 seconds after that give a late failure of this request the chance
        // to report a second time.
        client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", static (_, _) => { });
        script.Open("TLMN");
        client.Cut();
        Host.Advance(10);
        Assert.Equal(["disconnected"], client.Panels.Said);
    }

    [Theory]
    [InlineData(2, -1, "555")] // the own balance comes without a slot
    [InlineData(2, 0, "100")]
    [InlineData(-1, -1, "100")] // and means nobody while watching
    public void A_balance_reaches_only_its_own_seat(int mySlot, int slot, string atSeat0)
    {
        (_, TLMNControler table) = Open(mySlot, mySlot < 0 ? four : [four[2] with { Gold = 100 }, four[0]]);
        // A slot of -1 means the player himself. In the second case slot 0 is at seat 2, so seat 0
        // keeps its 100. Slot 7 has no seat, and its balance must be dropped.
        table.balanceChanged(slot, 555, 0);
        table.balanceChanged(7, 777, 0);
        Host.Advance(1);
        Assert.Equal(atSeat0, table.Seats[0].Node.Get<Label>("amount").Text);
    }

    [Fact]
    public void The_countdown_falls_to_one_and_ends_when_a_player_is_alone()
    {
        (TableScript script, _) = Open(0, new Guest(0, "maytrang", 1), four[1]);
        Node text = Host.Find("countdown");
        List<string> seen = [], heard = [];
        Host.Engine.Sounds.Played += (name, _) => heard.Add(name);
        script.SetTurn(-2, 10);
        script.SetTurn(-2, 10); // a second one takes the place of the first
        for (int i = 0; i < 10; i++)
        {
            // Looks a quarter into each second, away from the change of the text: "CHUẨN BỊ" at
            // 0.25, "8" at 1.25, down to "1" at 8.25 and "BẮT ĐẦU" at 9.25. Two countdowns running
            // side by side would play the sound twice.
            Host.Advance(0.25);
            seen.Add(text.Active ? text.Get<Label>().Text : "");
            Host.Advance(0.75);
        }

        Assert.Equal(["CHUẨN BỊ", "8", "7", "6", "5", "4", "3", "2", "1", "BẮT ĐẦU"], seen);
        Assert.Equal(["start_match"], heard);
        script.SetTurn(-2, 10);
        Host.Advance(2.2);
        // Leaving and sitting down happen without a frame between them, so the countdown goes on.
        // When the player stays away it stops, and the next second must not bring the text back.
        script.Leave(1);
        script.SitDown(four[1]);
        Host.Advance(0.2);
        Assert.True(text.Active);
        script.Leave(1);
        Host.Advance(0.2);
        Assert.False(text.Active);
        Host.Advance(1.2);
        Assert.False(text.Active);
    }

    [Theory]
    [InlineData(1_000, "TLMN - 1,000 Gold")]
    [InlineData(0, "TLMN")]
    public void The_sign_shows_the_bet(long bet, string title)
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        TableScript script = new(client, 2, four);
        // Set before the scene opens, as the sign is read after that without any further message.
        // Without a bet only the name remains.
        client.Session.table = client.Session.table! with { Bet = bet };
        script.Open("TLMN");
        Assert.Equal(title, Host.Find("title board").Get<Label>("title").Text);
    }

    [Fact]
    public void Seats_open_cards_or_invite_and_show_what_players_say_as_it_was_typed()
    {
        (_, TLMNControler table) = Open(0, new Guest(0, "maytrang", 1), four[1] with { Id = 7 });
        // The order and the types of these fields are what the client reads, so one left out would
        // shift all that follow.
        client.Server.OnPlayerCommand("PLAYER_PROFILE", (session, _) => session.Reply("PLAYER_PROFILE", reply => reply
            .WriteAsciiString("tom").WriteString("Tôm").WriteAsciiString("").WriteByte(0).WriteAsciiString("").WriteString("").WriteLong(1).WriteLong(2)
            .WriteAsciiString("").WriteAsciiString("").WriteAsciiString("").WriteAsciiString("").WriteByte(0)
            .WriteAsciiString("").WriteString("").WriteAsciiString("").WriteString("").WriteLong(0)
            .WriteByte(1).WriteAsciiString("a").WriteAsciiString("b").WriteByte(0).WriteByte(0).WriteBool(true)));
        foreach (string seat in (string[])["seat0/avatar", "seat1/avatar", "seat2/avatar", "chat", "settings"])
        {
            // Seat 2 is empty, so its avatar invites instead of opening a card. The frame after
            // each click lets the answer for tom's profile come in.
            Host.Click(seat);
            Host.Frame();
        }

        Assert.Equal(["card: maytrang me", "card: tom", "invite", "chat 4", "settings"], client.Panels.Said);

        table.balanceChanged(0, 77, 0);
        Host.Click("seat0/avatar");
        Assert.Equal(77, client.Panels.Card?.Gold); // as on his plate
        table.showPlayerInfo(1);
        // The balance changes between the request and its answer. The card must show this newer 88
        // and not a value from the time of the click.
        table.balanceChanged(1, 88, 0); // before the answer
        Host.Advance(0.1);
        Assert.Equal(88, client.Panels.Card?.Gold);

        // PlainText gives the tags back as typed, so they were not taken for markup. Words from
        // somebody without a seat have no bubble to go to.
        table.showChatPanels("tom", "<b>x</b>", "");
        table.showChatPanels("stranger", "?", "");
        Assert.Equal("<b>x</b>", Host.Find("seat1/bubble/text").Get<Label>().PlainText);
        Host.Advance(3.5);
        Assert.False(Host.Find("seat1/bubble").Active);

        table.showChatPanels("tom", "một", "");
        // At 3.08 seconds the first bubble is on its way out. The end of that fade must not hide
        // the second text.
        Host.Advance(3.08);
        table.showChatPanels("tom", "hai", ""); // while the first one fades
        Host.Advance(1);
        Assert.Equal((true, "hai"), (Host.Find("seat1/bubble").Active, Host.Find("seat1/bubble/text").Get<Label>().PlainText));
    }
}
