/*
 * Runs a table scene against a scripted server and checks what the player sees: seats, owner mark,
 * countdown, balances, title, profiles and chat bubbles. A test usually calls Open, which logs in,
 * registers the game and opens the table, then sends events through the script or calls the table
 * directly and reads the scene's nodes. Time passes only when the host advances. Tests that must
 * change the script or session before the table opens repeat the steps of Open themselves.
 */
using Korval.Games.TienLen;
using Korval.Look;

namespace Korval.Tests.TienLen;

/// <summary>Features of all card tables, tested at the Tiến Lên table.</summary>
public sealed class TienLenTableTests : IDisposable
{
    /// <summary>
    /// The first argument is the server's slot, which differs from the index in Seats as soon as
    /// the client has a slot other than 0.
    /// </summary>
    private static readonly ScriptedPlayer[] fourPlayers = [new(0, "ca", 100), new(1, "tom", 200), new(2, "maytrang", 1_234_567), new(3, "cua", 400, IsTableOwner: true)];
    private readonly TestClient client = new();

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    /// <summary>
    /// A negative mySlot opens the table as a spectator. The game must be registered before the
    /// script opens its scene.
    /// </summary>
    private (TableScript Script, TLMNControler Table) Open(int mySlot, params ScriptedPlayer[] players)
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        TableScript script = new(client, mySlot, players);
        return (script, script.OpenTable("TLMN").Get<TLMNControler>());
    }

    private static string[] GetNames(TLMNControler table) => [.. table.Seats.Select(seat => seat.Player?.userName ?? "-")];

    /// <summary>
    /// A seat's index is its slot minus the player's own slot, modulo 4. With own slot 2, slots 2,
    /// 3, 0 and 1 fill seats 0 to 3. A spectator sees slot 0 first. The two extra players have
    /// slots outside 0 to 3 and must not appear.
    /// </summary>
    [Theory]
    [InlineData(2, "maytrang cua ca tom")]
    [InlineData(-1, "ca tom maytrang cua")]
    public void Seats_are_arranged_around_the_players_own_seat(int mySlot, string expected)
    {
        (_, TLMNControler table) = Open(mySlot, [new(-1, "nobody", 1), .. fourPlayers, new(9, "stray", 1)]);
        Assert.Equal(expected.Split(' '), GetNames(table));
    }

    [Fact]
    public void Unknown_table_states_do_not_hide_the_players()
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        // The server announces no states and then names one that is not in the list. The seats
        // must be filled all the same, and a later known state must still be entered.
        TableScript script = new(client, 2, fourPlayers) { States = [], State = "unheard of" };
        TLMNControler table = script.OpenTable("TLMN").Get<TLMNControler>();
        Assert.Equal(4, table.Seats.Count(seat => seat.Player != null));
        script.EnterState("viewTable");
        Assert.Equal("viewTable", table.CurrentState?.name);
    }

    [Fact]
    public void All_seats_are_rearranged_when_a_spectator_sits_down()
    {
        (TableScript script, TLMNControler table) = Open(-1, fourPlayers[0], fourPlayers[1], fourPlayers[3]);
        script.SetTurn(3, 20);
        // This is the client's own player, so slot 2 moves to seat 0 and slot 3 from seat 3 to
        // seat 1. The running turn time and the owner mark have to move along.
        script.SeatPlayer(fourPlayers[2]);
        Assert.Equal(["maytrang", "cua", "ca", "tom"], GetNames(table));
        Assert.Equal([false, true, false, false], table.Seats.Select(seat => seat.Node.Get<ProgressRing>("ring").RemainingSeconds > 0));
        Assert.Equal([false, true, false, false], table.Seats.Select(seat => seat.Node.Find("owner")!.Active));

        // The byte is the new owner's slot. Slot 0 is at seat 2 now, where the mark must stay when
        // a player is seated again.
        script.SendEvent("OWNER_CHANGED", message => message.WriteByte(0));
        table.balanceChanged(3, 5, 5); // a balance update does not make the previous owner the owner again
        script.SeatPlayer(fourPlayers[1]);
        Assert.Equal([false, false, true, false], table.Seats.Select(seat => seat.Node.Find("owner")!.Active));

        // A player who leaves makes a gap, and the others keep their seats.
        script.RemovePlayer(3);
        Assert.Equal(["maytrang", "-", "ca", "tom"], GetNames(table));

        script.RemovePlayer(0);
        script.SeatPlayer(fourPlayers[0]); // in the previous owner's seat
        Assert.DoesNotContain(true, table.Seats.Select(seat => seat.Node.Find("owner")!.Active));
    }

    [Fact]
    public void A_connection_lost_while_the_table_loads_is_reported_once()
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        TableScript script = new(client, 0, fourPlayers);
        // The handler sends no reply, so the table is still waiting for its data when the
        // connection breaks. The ten seconds afterwards would reveal a second report.
        client.Server.OnPlayerCommand("GET_TABLE_DATA_EX", static (_, _) => { });
        script.OpenTable("TLMN");
        client.BreakConnection();
        Host.Advance(10);
        Assert.Equal(["disconnected"], client.Panels.ShownTexts);
    }

    [Theory]
    [InlineData(2, -1, "555")] // the player's own balance arrives without a slot
    [InlineData(2, 0, "100")]
    [InlineData(-1, -1, "100")] // the player's own balance has no seat while they only watch
    public void A_balance_update_changes_only_the_seat_of_its_player(int mySlot, int slot, string expectedAtSeat0)
    {
        (_, TLMNControler table) = Open(mySlot, mySlot < 0 ? fourPlayers : [fourPlayers[2] with { Gold = 100 }, fourPlayers[0]]);
        // Slot -1 stands for the client's own player, at seat 0 if they play. Slot 0 belongs to
        // seat 2 when the own slot is 2, so seat 0 keeps its 100. Slot 7 does not exist and must
        // change nothing.
        table.balanceChanged(slot, 555, 0);
        table.balanceChanged(7, 777, 0);
        Host.Advance(1);
        Assert.Equal(expectedAtSeat0, table.Seats[0].Node.Get<Label>("amount").Text);
    }

    [Fact]
    public void The_countdown_stops_if_the_last_opponent_leaves()
    {
        (TableScript script, _) = Open(0, new ScriptedPlayer(0, "maytrang", 1), fourPlayers[1]);
        Node countdown = Host.Find("countdown");
        List<string> shownTexts = [], playedSounds = [];
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        // Slot -2 starts the countdown to the match instead of a player's turn. If the first
        // countdown survived the second call, the start sound would be played twice.
        script.SetTurn(-2, 10);
        script.SetTurn(-2, 10); // replaces the first countdown
        for (int i = 0; i < 10; i++)
        {
            // Samples are taken a quarter of a second after each full second, away from the
            // changes. At 1.25 seconds 8.75 remain, which is shown as 8; the first and last
            // samples show words instead of 9 and 0.
            Host.Advance(0.25);
            shownTexts.Add(countdown.Active ? countdown.Get<Label>().Text : "");
            Host.Advance(0.75);
        }

        Assert.Equal(["CHUẨN BỊ", "8", "7", "6", "5", "4", "3", "2", "1", "BẮT ĐẦU"], shownTexts);
        Assert.Equal(["start_match"], playedSounds);
        script.SetTurn(-2, 10);
        Host.Advance(2.2);
        // The opponent is replaced before any time passes, so the countdown goes on. After the
        // next removal nobody follows and it must stop.
        script.RemovePlayer(1);
        script.SeatPlayer(fourPlayers[1]);
        Host.Advance(0.2);
        Assert.True(countdown.Active);
        script.RemovePlayer(1);
        Host.Advance(0.2);
        Assert.False(countdown.Active);
        // Long enough to pass another full second, at which a countdown that was merely hidden
        // would show its next number.
        Host.Advance(1.2);
        Assert.False(countdown.Active);
    }

    [Theory]
    [InlineData(1_000, "TLMN - 1,000 Gold")]
    [InlineData(0, "TLMN")]
    public void The_table_sign_shows_the_bet(long bet, string title)
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        TableScript script = new(client, 2, fourPlayers);
        // The title is built from the session's table, so the bet has to be set before the scene
        // opens.
        client.Session.table = client.Session.table! with { Bet = bet };
        script.OpenTable("TLMN");
        Assert.Equal(title, Host.Find("title board").Get<Label>("title").Text);
    }

    [Fact]
    public void A_seat_gives_access_to_its_players_profile_and_chat_messages()
    {
        (_, TLMNControler table) = Open(0, new ScriptedPlayer(0, "maytrang", 1), fourPlayers[1] with { Id = 7 });
        client.Server.OnPlayerCommand("PLAYER_PROFILE", (session, _) => session.Reply("PLAYER_PROFILE", reply => reply
            .WriteAsciiString("tom").WriteString("Tôm").WriteAsciiString("").WriteByte(0).WriteAsciiString("").WriteString("").WriteLong(1).WriteLong(2)
            .WriteAsciiString("").WriteAsciiString("").WriteAsciiString("").WriteAsciiString("").WriteByte(0)
            .WriteAsciiString("").WriteString("").WriteAsciiString("").WriteString("").WriteLong(0)
            .WriteByte(1).WriteAsciiString("a").WriteAsciiString("b").WriteByte(0).WriteByte(0).WriteBool(true)));
        // The same click has different results: seat 0 shows the own card, seat 1 another
        // player's, and the empty seat 2 an invitation.
        foreach (string nodePath in (string[])["seat0/avatar", "seat1/avatar", "seat2/avatar", "chat", "settings"])
        {
            Host.Click(nodePath);
            Host.RunFrame();
        }

        Assert.Equal(["card: maytrang Own", "card: tom Other", "invite", "chat 4", "settings"], client.Panels.ShownTexts);

        table.balanceChanged(0, 77, 0);
        Host.Click("seat0/avatar");
        Assert.Equal(77, client.Panels.ShownPlayerInfo?.Gold); // the same balance as at the seat
        // This sends the request answered by the handler above. None of the numbers in that reply
        // is 88, so the panel must take the balance from the table.
        table.showPlayerInfo(1);
        table.balanceChanged(1, 88, 0); // arrives before the reply
        Host.Advance(0.1);
        Assert.Equal(88, client.Panels.ShownPlayerInfo?.Gold);

        // The bubble is found by user name. Markup in a message is shown as plain text, and a
        // sender without a seat is ignored.
        table.showChatPanels("tom", "<b>x</b>", "");
        table.showChatPanels("stranger", "?", "");
        Assert.Equal("<b>x</b>", Host.Find("seat1/bubble/text").Get<Label>().PlainText);
        Host.Advance(3.5);
        Assert.False(Host.Find("seat1/bubble").Active);

        table.showChatPanels("tom", "một", "");
        Host.Advance(3.08);
        // The first message would hide the bubble within 3.5 seconds, so one second from here it
        // would be gone if the new message did not cancel the fading.
        table.showChatPanels("tom", "hai", ""); // while the first message fades out
        Host.Advance(1);
        Assert.Equal((true, "hai"), (Host.Find("seat1/bubble").Active, Host.Find("seat1/bubble/text").Get<Label>().PlainText));
    }
}
