/*
 * Runs real game scenes against a scripted server and checks whose cards, clock and results the
 * seats show when players change during or just after a match. Each test opens a table with three
 * players, lets Deal start a match in the way of the game, and then sends seat changes, revealed
 * cards and results through the shared script. OpenTable must come first because it creates that
 * script. The checks read the seats and the cards on the screen after enough time has been
 * advanced for them to appear or go.
 */
using Korval.CardTable;
using Korval.Games.Chan;
using Korval.Games.MauBinh;
using Korval.Games.Phom;
using Korval.Games.Poker;
using Korval.Games.TienLen;
using Korval.Games.XiDach;
using Korval.Games.XiTo;

namespace Korval.Tests.SharedTable;

/// <summary>Tests in which a player replaces another one during a match, without an event that the previous player has left.</summary>
public sealed class NewcomerTests : IDisposable
{
    /// <summary>
    /// Deal gives the player in slot 0 none of these codes, so a card with one of them on the
    /// screen can only come from the hand revealed for slot 1.
    /// </summary>
    private static readonly int[] previousPlayersCards = [12, 25, 38, 51, 11, 24, 37, 50, 10, 23, 36, 49, 9]; // the cards of the player whose seat the newcomer takes
    private readonly TestClient client = new();
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;

    private TableController OpenTable(string scene)
    {
        Action<Host> add = scene switch
        {
            "TLMN" => static host => TienLenGame.Add(host),
            "Phom" => PhomGame.Add,
            "MauBinh" => MauBinhGame.Add,
            "XiDach" => XiDachGame.Add,
            "XiTo" => XiToGame.Add,
            "Poker" => PokerGame.Add,
            _ => ChanGame.Add,
        };
        client.LogIn();
        add(Host.Engine);
        // The client's own player is in slot 0. The table owner is in slot 2, so replacing the
        // player in slot 1 does not change the owner.
        script = new(client, 0, new(0, "maytrang", 100), new(1, "tom", 100), new(2, "cua", 100, IsTableOwner: true)) { States = [("turn", 0), ("prepare", 0), ("wait", 0)] };
        return script.OpenTable(scene).Get<TableController>();
    }

    public static TheoryData<string> Games => ["TLMN", "Phom", "MauBinh", "XiDach", "Chan"];

    [Theory]
    [MemberData(nameof(Games))]
    public void A_newcomer_does_not_inherit_the_previous_players_cards_or_clock(string scene)
    {
        TableController table = OpenTable(scene);
        Deal(scene);
        Host.Advance(2);
        // In these two games the turn is set for slot -1 instead of a single player, and seat 1 is
        // still expected to have a clock.
        script.SetTurn(scene is "MauBinh" or "XiDach" ? -1 : 1, 60);
        Assert.True(table.Seats[1].HasClock);
        // Slot 1 is still occupied here, and no RemovePlayer call comes first. Only the different
        // name and Id show that somebody else now sits there.
        script.SeatPlayer(new(1, "late", 70, Id: 5));
        Assert.Equal(("late", false), (table.Seats[1].Player!.userName, table.Seats[1].HasClock));

        ShowPreviousPlayersCards(scene);
        // The loss in slot 1 belongs to the previous player, so the newcomer's seat must show
        // neither a status nor a change of Gold.
        script.EndMatch((0, 1, 2_000), (1, 4, -2_000));
        Host.Advance(4);
        Assert.DoesNotContain(Host.Root.FindAll<CardView>(), card => previousPlayersCards.Contains(card.Code));
        Assert.Equal(("", false), (table.Seats[1].StatusTag.Text, table.Seats[1].Node.Find("change")!.Active));
        Assert.True(table.Seats[0].Node.Find("change")!.Active); // the other players see their results

        Deal(scene);
        Host.Advance(1);
        script.SetTurn(scene is "MauBinh" or "XiDach" ? -1 : 1, 60);
        Assert.True(table.Seats[1].HasClock); // the new player takes part in the next match
    }

    [Theory]
    [MemberData(nameof(Games))]
    public void Changing_seats_after_a_match_does_not_hide_the_result(string scene)
    {
        TableController table = OpenTable(scene);
        Deal(scene);
        Host.Advance(2);
        ShowPreviousPlayersCards(scene);
        script.EndMatch((0, 1, 2_000), (1, 4, -2_000));
        (script.MySlot, script.Players[0]) = (3, script.Players[0] with { Slot = 3 });
        // The player moves from slot 0 to slot 3 while the results are still to be shown, which
        // reaches the table as a removal followed by a new seating.
        script.RemovePlayer(0);
        script.SeatPlayer(script.Players[0]);
        Host.AdvanceUntil(() => table.Seats[0].Node.Find("change")!.Active);
        Assert.Equal(("tom", true), (table.Seats[1].Player!.userName, table.Seats[1].Node.Find("change")!.Active));
        // MySlot changes only after the results have been shown. Seats[0] is the player's own seat
        // whatever the slot, so it still holds "maytrang" afterwards, and the results and revealed
        // cards must be gone.
        Host.AdvanceUntil(() => table.MySlot == 3);
        Host.Advance(1);
        Assert.Equal("maytrang", table.Seats[0].Player!.userName);
        Assert.DoesNotContain(table.Seats, static seat => seat.Node.Find("change")!.Active);
        Assert.DoesNotContain(Host.Root.FindAll<CardView>(), card => previousPlayersCards.Contains(card.Code));
    }

    [Theory]
    [InlineData("TLMN", "waitStart")]
    [InlineData("Phom", "viewTable")]
    [InlineData("XiTo", "waitStart")]
    [InlineData("Poker", "viewTable")]
    public void A_returning_player_without_cards_still_sees_the_match_result(string scene, string state)
    {
        TableController table = OpenTable(scene);
        // The state has to be set before the table data is sent again, which happens below when
        // the scene is reopened or the client resumes.
        script.State = state;
        if (scene is "XiTo" or "Poker")
        {
            script.PrepareRunningBettingMatch(100, [new(0, 300, 300), new(1, 300, 300, 52, 52), new(2, 300, 300, 52, 52)], scene == "Poker" ? [0, 1, 2] : []);
            // The running match was prepared after the first table had opened, so the scene is
            // opened again and the new controller replaces the old one.
            table = script.OpenTable(scene).Get<TableController>();
        }
        else
        {
            Deal(scene);
            Host.Advance(2);
            // The new board has groups only for slots 1 and 2. When the client resumes and loads
            // it, the player loses the cards that Deal gave to slot 0.
            script.Board = [new(1, 1) { Count = 3 }, new(2, 1) { Count = 3 }];
            Host.Engine.Resumed.Raise(10);
            Host.Advance(0.5);
        }

        // Confirms the precondition, since a player who still had cards would not test this case.
        Assert.False(table.HasOwnCards);
        script.EndMatch((0, 4, -300), (1, 1, 300));
        Host.AdvanceUntil(() => table.Seats[1].Node.Find("change")!.Active);
        Assert.True(table.Seats[0].Node.Find("change")!.Active);
    }

    private void Deal(string scene)
    {
        switch (scene)
        {
            case "MauBinh":
                // The player's own hand has thirteen cards: codes 13 to 22, then 0, 1 and 2.
                script.StartMatch([.. MauBinhScript.CreateFaceUpRows(0, [.. Enumerable.Range(13, 10), 0, 1, 2]), .. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)]);
                break;
            case "XiDach":
                script.StartXiDachMatch(new(0, 1_000, "point0", 17, 1, 2), new(1, 1_000), new(2, 0));
                break;
            case "Chan":
                script.StartChanMatch(new(0, [1, 2], [], []), new(1, [], [], []), new(2, [], [], []));
                break;
            default:
                script.StartMatch(new ScriptedCardGroup(0, 1, 1, 2, 3), new ScriptedCardGroup(1, 1) { Count = 9 }, new ScriptedCardGroup(2, 1) { Count = 9 });
                break;
        }
    }

    private void ShowPreviousPlayersCards(string scene)
    {
        switch (scene)
        {
            case "MauBinh":
                script.ShowHand(1, previousPlayersCards);
                break;
            case "XiDach":
                // A hand here has only two cards, so the first two codes, 12 and 25, are shown.
                script.ShowHand(1, "point0", 20, previousPlayersCards[..2]);
                break;
            case "Chan":
                script.AnnounceWinningCall(1, "Thông");
                script.ShowCards(1, previousPlayersCards);
                break;
            default:
                script.ShowCards(1, previousPlayersCards);
                break;
        }
    }
}
