/*
 * Tests the Mau Binh table with server events that a TableScript sends at chosen moments, so the
 * order and timing of a match are under the test's control. Open logs in, registers the game,
 * records submitted hands in sentHands and opens the table; Deal then starts a match and its
 * clock. After that a test moves cards with Swap or sends hands, comparisons and results, advances
 * the time and reads the labels and tags. Tests that need a match already running build the script
 * themselves, because its board must be set before the table opens.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Common;
using Korval.Games.MauBinh;
using Korval.Look;

namespace Korval.Tests.MauBinh;

/// <summary>The client's table with scripted server events.</summary>
public sealed class MauBinhTableTests : IDisposable
{
    // 10♠ 10♣ 10♦ Q♠ Q♦, 7♣ 6♠ 5♥ 4♦ 3♠, K♦ K♥ J♥
    private static readonly int[] ownCards = [9, 22, 35, 11, 37, 19, 5, 43, 29, 2, 38, 51, 49];
    /// <summary>
    /// A full house of aces and sixes, two pairs of kings and nines, and 9-8-2. Codes count
    /// thirteen per suit in the order ♠ ♣ ♦ ♥ from the ace upwards: 22 is 13 + 9, the 10♣. Arrays
    /// in the server's order hold the back row first, then the middle and the front.
    /// </summary>
    private static readonly int[] otherCards = [26, 13, 39, 44, 31, 12, 25, 8, 47, 23, 14, 34, 33];
    private readonly TestClient client = new();
    private readonly List<int[][]> sentHands = [];
    private TableScript script = null!;

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    /// <summary>
    /// Hand.Cards runs the other way round from the server's order: the front row is at 0 to 2, the
    /// middle at 3 to 7 and the back at 8 to 12.
    /// </summary>
    private OwnHand Hand => Host.Find("hand").Get<OwnHand>();
    private string[] RowNames => [.. Enumerable.Range(0, 3).Select(row => Host.Find("band" + row).Get<RowLabel>().Text)];
    private string GetTagText(int seat, string name) => Host.Find($"tags{seat}/{name}").Get<TextTag>().Text;
    /// <summary>
    /// Gives an empty text while the tag is hidden, so a test can tell "no points shown" from a
    /// label that still holds old text.
    /// </summary>
    private string OwnPoints => Host.Find("tags0/points") is { Active: true } points ? points.Get<Label>().Text : "";

    /// <summary>
    /// Must run before Deal, which needs the script. With mySlot at -1 the client watches, and
    /// another player takes slot 0.
    /// </summary>
    private void Open(int mySlot = 0, int playerCount = 3)
    {
        client.LogIn();
        MauBinhGame.Add(Host.Engine);
        client.Server.OnPlayerCommand("SUBMIT", (session, request) =>
        {
            // Records the three rows as they arrive. The check after it makes sure that the client
            // sent nothing beyond them.
            sentHands.Add([.. request.ReadList(static row => row.ReadByteList().ToArray())]);
            Assert.Equal(0, request.RemainingBytes);
            session.Reply("SUBMIT");
        });
        ScriptedPlayer[] players = [new(0, mySlot == 0 ? "maytrang" : "ca", 1_000), new(1, "tom", 2_000), new(2, "cua", 3_000), new(3, "oc", 4_000)];
        script = new(client, mySlot, players[..playerCount]) { States = [] };
        script.OpenTable("MauBinh");
    }

    /// <summary>
    /// Deals the given cards face up to slot 0 and hidden ones to slots 1 and 2, starts a shared
    /// clock of 120 seconds and waits two seconds for the dealing. Those two seconds count against
    /// the clock in the timing tests.
    /// </summary>
    private void Deal(params int[] cards)
    {
        script.StartMatch([.. MauBinhScript.CreateFaceUpRows(0, cards), .. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)]);
        script.SetTurn(-1, 120);
        Host.Advance(2);
    }

    /// <summary>
    /// Drops the first card on the second and gives both time to reach their places.
    /// </summary>
    private void Swap(int card, int otherCard)
    {
        Host.Drag(GetPointOnCard(card), GetPointOnCard(otherCard));
        Host.Advance(0.4);
    }

    // The left part of a card is visible even if other cards lie on top.
    private System.Numerics.Vector2 GetPointOnCard(int code) => TestHost.GetCentre(Hand.Cards.First(handCard => handCard.Code == code).Node) + new System.Numerics.Vector2(-45, 60);

    [Fact]
    public void Cards_can_be_swapped_between_rows_until_the_hand_is_sent()
    {
        Open();
        Deal(ownCards);
        Assert.Equal(["Cù lũ", "Sảnh", "Đôi"], RowNames);

        Swap(9, 19); // 10♠ and 7♣: now the middle row beats the back row
        // The middle is now just 10-6-5-4-3, which the front pair of kings beats. One row out of
        // order is enough to change the labels of all three.
        Assert.Equal(["Binh lủng", "Binh lủng", "Binh lủng"], [.. RowNames]);
        Host.Click("send");
        // The client itself rejects the hand with a message, and nothing goes to the server.
        Assert.Equal(["Bài lủng. Vui lòng xếp lại bài"], client.Panels.ShownTexts);
        Assert.Empty(sentHands);

        Swap(19, 9);
        Swap(9, 22); // two cards of the same row
        Assert.Equal(["Cù lũ", "Sảnh", "Đôi"], RowNames);
        // Makes the server refuse the command. The hand then counts as finished on the client but
        // gets no "Xếp Xong" tag, and it can be reopened with "again".
        client.Server.Options.ShouldRefuseCommand = static command => command == "SUBMIT";
        Host.Click("send");
        Host.Advance(0.5);
        Assert.Equal(("", "", true), (RowNames[0], GetTagText(0, "status"), Host.Find("send").Active)); // the hand is finished, but not sent
        client.Server.Options.ShouldRefuseCommand = null;
        Host.Click("again");
        Host.Advance(0.5);
        Host.Click("send");
        Host.Advance(0.5);
        Assert.Equal("Xếp Xong", GetTagText(0, "status"));
        // The back row begins with 22, 9, so the order within a row is sent as the player left it,
        // even where it has no effect on the rank.
        Assert.Equal([[22, 9, 35, 11, 37], [19, 5, 43, 29, 2], [38, 51, 49]], Assert.Single(sentHands));

        // After a successful submission the cards no longer move, so this drag must change
        // nothing.
        Swap(9, 38);
        Assert.Equal([38, 51, 49], Hand.Cards.Take(3).Select(card => card.Code));
        Assert.DoesNotContain(true, ((string[])["again", "send"]).Select(button => Host.Find(button).Active));
    }

    [Fact]
    public void Cards_can_be_swapped_with_the_keyboard()
    {
        Open();
        Deal(ownCards);
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        // The first Tab reaches the front row's first card and Enter picks it up. Two more Tabs
        // and Enter swap it with the third, so 38, 51, 49 becomes 49, 51, 38.
        Assert.Equal([49, 51, 38], Hand.Cards.Take(3).Select(card => card.Code));
        // Picks a card up again, so that sending happens with a swap half done. No card may keep
        // its hint afterwards.
        Host.PressKey(Key.Enter);
        Host.Click("send");
        Host.Advance(0.5);
        Assert.DoesNotContain(Hand.Cards, static card => card.IsHinted);
    }

    [Theory]
    [InlineData(120, 0)]
    [InlineData(120, 100)] // some servers send a meaningless elapsed time
    [InlineData(60, 0)]
    public void An_unsent_hand_is_sent_automatically_before_the_time_runs_out(int seconds, int elapsedSeconds)
    {
        Open();
        Deal(ownCards);
        script.SetTurn(-1, seconds, elapsedSeconds);
        // The hand has to go out between six and four seconds before the end: not yet after 114 of
        // 120 seconds, but after 116. Thirty seconds later there must still be just one
        // submission. The case with 100 elapsed seconds expects the same times, so that value must
        // not shorten the clock.
        Host.Advance(seconds - 6);
        Assert.Empty(sentHands);
        Host.Advance(2);
        Assert.Single(sentHands);
        Host.Advance(30);
        Assert.Single(sentHands);
    }

    [Fact]
    public void An_unsent_hand_is_sent_in_time_even_without_a_clock_event()
    {
        Open();
        script.StartMatch([.. MauBinhScript.CreateFaceUpRows(0, ownCards), .. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)]);
        // SetTurn is not called here, so the client must count from the start of the match and
        // assume 120 seconds by itself.
        Host.Advance(114);
        Assert.Empty(sentHands);
        Host.Advance(3);
        Assert.Single(sentHands);
    }

    [Fact]
    public void Sending_during_a_drag_sends_the_visible_arrangement()
    {
        Open();
        Deal(ownCards);
        Host.Drag(GetPointOnCard(9), GetPointOnCard(22), release: false); // two cards of the same row
        Vector2 buttonCentre = TestHost.GetCentre(Host.Find("send"));
        Host.Drag(buttonCentre, buttonCentre, pointer: 1); // with another finger
        Host.Advance(0.5);
        // The card was still held when the button was pressed, yet its swap with 22 is part of
        // what was sent, and the hand on the screen shows the same order.
        Assert.Equal([22, 9, 35, 11, 37], Assert.Single(sentHands)[0]);
        Assert.Equal([22, 9], Hand.Cards.Skip(8).Take(2).Select(card => card.Code));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // here the dragged card repairs the hand
    public void A_drag_is_completed_before_automatic_sending_only_if_the_hand_is_invalid(bool isInvalid)
    {
        Open();
        Deal(ownCards);
        if (isInvalid)
        {
            // Breaks the hand first, so that the held drag below, which swaps the same two cards,
            // would put it right again. In the other case that drag would break a valid hand and
            // has to be dropped. Both cases therefore expect the back row as it was dealt.
            Swap(9, 19);
        }

        Host.Drag(GetPointOnCard(9), GetPointOnCard(19), release: false);
        // Deal has already used two seconds, so about three remain and automatic sending is due.
        Host.Advance(115);
        Assert.Equal(ownCards[..5], Assert.Single(sentHands)[0]);
        Assert.Equal(ownCards[..5], Hand.Cards.Skip(8).Select(static card => card.Code));
    }

    [Fact]
    public void A_spectator_who_sits_down_sees_the_hands_at_the_right_seats()
    {
        client.LogIn();
        MauBinhGame.Add(Host.Engine);
        script = new(client, -1, new ScriptedPlayer(1, "tom", 1), new ScriptedPlayer(2, "cua", 1))
        {
            Board = [.. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)],
            ReportsRunningMatch = false,
        };
        script.OpenTable("MauBinh");
        Assert.Equal([false, true, true, false], GetSeatsWithCards());
        (script.MySlot, script.Turn) = (3, (-1, 60, 0));
        // The player is added to the script's list as well as announced by an event, so that a
        // later snapshot of the table agrees with what the client was told.
        script.Players.Add(new(3, "maytrang", 1));
        script.SeatPlayer(new(3, "maytrang", 1));
        Host.Advance(0.5);
        // For a spectator the seat equals the slot. A player sees their own slot at seat 0, and
        // the others follow round the four seats: with slot 3, slots 1 and 2 move to seats 2 and
        // 3. Standing up moves them back.
        Assert.Equal([false, false, true, true], GetSeatsWithCards());
        Assert.True(Host.Find("watching").Active); // the player watches until the next match

        (script.MySlot, script.Turn) = (-1, (-1, 50, 0));
        script.Players.RemoveAll(static player => player.Slot == 3);
        script.RemovePlayer(3);
        Host.Advance(0.5);
        Assert.Equal([false, true, true, false], GetSeatsWithCards());

        IEnumerable<bool> GetSeatsWithCards() => Enumerable.Range(0, 4).Select(seat => !Host.Find("hand" + seat).Get<SeatHand>().IsEmpty);
    }

    [Fact]
    public void Returning_during_a_match_restores_the_players_hand()
    {
        client.LogIn();
        MauBinhGame.Add(Host.Engine);
        script = new(client, 0, new ScriptedPlayer(0, "maytrang", 1), new ScriptedPlayer(1, "tom", 1))
        {
            Board = [.. MauBinhScript.CreateFaceUpRows(0, ownCards), .. MauBinhScript.CreateFaceDownRows(1)],
            Turn = (-1, 60, 0),
        };
        Node table = script.OpenTable("MauBinh");
        Assert.Equal(["Cù lũ", "Sảnh", "Đôi"], RowNames);
        Assert.Equal((true, false), (table.Get<MauBinhController>().Seats[0].HasClock, Host.Find("watching").Active)); // even if the client does not know the player's state
        // The server reports the own slot as finished too. The client must then hide the send
        // button although nothing was submitted from here.
        script.FinishArranging(0);
        script.FinishArranging(1);
        Host.Advance(0.5);
        Assert.Equal((false, "Xếp Xong", "Xếp Xong"), (Host.Find("send").Active, GetTagText(0, "status"), GetTagText(1, "status")));
    }

    [Fact]
    public void An_invalid_hand_stays_marked_after_the_computer_was_suspended()
    {
        Open();
        Deal(ownCards);
        Swap(9, 19);
        // The server still holds the cards as dealt, which is a valid hand. If the client took
        // them over on resuming, the label would read "Cù lũ" and the foul mark would go, so its
        // own arrangement must survive.
        script.Board = [.. MauBinhScript.CreateFaceUpRows(0, ownCards), .. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)];
        script.Turn = (-1, 60, 0);
        Host.Engine.Resumed.Raise(10);
        Host.Advance(1);
        Assert.Equal(("Binh lủng", true), (RowNames[0], Host.Find("foul").Active));
    }

    // ---- comparison

    private void RevealAndCompare(params ComparedHand[] sides)
    {
        // A clock of zero ends the arranging before the hands open. Slots 0 and 1 are revealed and
        // slot 2 is not. The sides follow in pairs, two neighbouring entries for each comparison.
        script.SetTurn(-1, 0);
        script.ShowHand(0, ownCards);
        script.ShowHand(1, otherCards);
        script.SendComparisons(sides);
    }

    /// <summary>
    /// Numbers the row titles from the back, so "Chi 0" belongs to the back row. The extra points
    /// come on top of the three rows.
    /// </summary>
    private static ComparedHand CreateSide(int slot, string title, int extra, params int[] points) =>
        new(slot, title, [.. points.Select((point, row) => ($"Chi {row}", point))]) { SweepBonus = extra };

    [Fact]
    public void The_back_row_is_compared_first_and_the_totals_are_shown_last()
    {
        Open();
        Deal(ownCards);
        // The pairs are 0 against 1, 2 against 0 and 1 against 2. The rounds show the pairs in
        // which the own player takes part: slot 0 gets 1 - 2 = -1 for the back row. The totals
        // include the third pair and its extra points: slot 1 has -1 from the first pair and -3 -
        // 3 from the third, which makes -7, and slot 2 has 1 + 3 + 3 = 7.
        RevealAndCompare(CreateSide(0, "", 0, 1, -1, 1), CreateSide(1, "", 0, -1, 1, -1), CreateSide(2, "", 0, 2, 0, -1), CreateSide(0, "", 0, -2, 0, 1), CreateSide(1, "lost3band", -3, -1, -1, -1), CreateSide(2, "win3band", 3, 1, 1, 1));
        List<string> shownTexts = [];
        foreach (double waitSeconds in (double[])[2, 2.4, 2.4])
        {
            Host.Advance(waitSeconds);
            shownTexts.Add($"{Host.Find("round").Get<Label>("title").Text}: {OwnPoints} | {GetTagText(1, "called")} {GetTagText(1, "points")} | {GetTagText(2, "points")}");
        }

        Assert.Equal(
        [
            "SO CHI 1: -1 Chi | Chi 0 -1 Chi | + 2 Chi",
            "SO CHI 2: -1 Chi | Chi 1 + 1 Chi | Hòa",
            "SO CHI 3: + 2 Chi | Chi 2 -1 Chi | -1 Chi",
        ], shownTexts);
        Host.Advance(2.5);
        Assert.Equal(("Hòa", "-7 Chi", "+ 7 Chi"), (OwnPoints, GetTagText(1, "total"), GetTagText(2, "total")));
    }

    [Fact]
    public void Winning_all_rows_is_shown_even_if_another_player_loses_all_rows()
    {
        Open();
        Deal(ownCards);
        RevealAndCompare(CreateSide(0, "lost3band", -3, -1, -1, -1), CreateSide(1, "win3band", 3, 1, 1, 1), CreateSide(0, "win3band", 3, 1, 1, 1), CreateSide(2, "lost3band", -3, -1, -1, -1), CreateSide(1, "win3band", 3, 1, 1, 1), CreateSide(2, "lost3band", -3, -1, -1, -1));
        Host.Advance(8.9);
        Assert.Equal("SẬP 3 CHI", Host.Find("collapse/seal").Get<Label>("text").Text); // the player with slot 2, who has lost to both others
        Assert.Equal(("THẮNG 3 CHI", ""), (GetTagText(1, "sweep"), GetTagText(2, "sweep")));
        Host.Advance(2.5);
        // Slot 1 wins two sweeps of three rows plus three extra points, 6 + 6 = 12. The total
        // takes over once the sweep tag has gone.
        Assert.Equal(("", "+ 12 Chi"), (GetTagText(1, "sweep"), GetTagText(1, "total")));
    }

    [Theory]
    [InlineData(-1, 120, 0, 1)]
    [InlineData(1, 90, 0, 0.75)] // all players arrange, whichever slot the server names
    [InlineData(-1, 120, 60, 1)]
    public void All_players_share_a_clock_of_two_minutes(int slot, int seconds, int elapsed, float remainingFraction)
    {
        Open();
        script.StartMatch([.. MauBinhScript.CreateFaceUpRows(0, ownCards), .. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)]);
        script.SetTurn(slot, seconds, elapsed);
        // The fraction is the time given divided by 120, so 90 seconds fill 0.75 of the ring.
        // Neither the slot nor the elapsed 60 seconds may change it, and the three seats show the
        // same.
        Assert.All((int[])[0, 1, 2], seat => Assert.Equal(remainingFraction, Host.Find($"seat{seat}/ring").Get<ProgressRing>().RemainingFraction, 0.01));
    }

    [Fact]
    public void The_owner_of_the_table_can_remove_players()
    {
        Open();
        script.SeatPlayer(new(1, "tom", 2_000, Id: client.Account!.Id)); // a player whom the server knows
        // If tom owns the table, his details open in the ordinary mode. Once the own slot 0 is the
        // owner, the same click offers to remove him.
        foreach ((int owner, PlayerInfoMode mode) in ((int, PlayerInfoMode)[])[(1, PlayerInfoMode.Other), (0, PlayerInfoMode.Removable)])
        {
            script.SendEvent("OWNER_CHANGED", message => message.WriteByte(owner));
            Host.Click("seat1/avatar");
            Host.Advance(0.2);
            Assert.Equal(("tom", mode), (client.Panels.ShownPlayerInfo?.Name, client.Panels.ShownPlayerInfo?.Mode));
        }
    }

    [Fact]
    public void Several_special_hands_are_shown_one_after_another()
    {
        Open();
        Deal(ownCards);
        script.ShowHand(0, otherCards, "SixPair");
        script.ShowHand(1, ownCards, "AllFlush");
        // The results arrive at once, but the change in chips must wait until both special hands
        // have been shown. That is why it is still hidden at 1.5 and 4.5 seconds and visible at
        // 7.5.
        script.EndMatch((0, 1, 600), (1, 2, 0), (2, 4, -600));
        Host.Click("back");
        Assert.True(Host.Engine.Scenes.Current!.Get<MauBinhController>().regQuit);
        Host.Click("back");
        List<string> shownTexts = [];
        foreach (double waitSeconds in (double[])[1.5, 3, 3])
        {
            Host.Advance(waitSeconds);
            shownTexts.Add($"{Host.Find("special hand/ribbon").Get<Label>("title").Text} {Host.Find("seat0/change").Active}");
        }

        Assert.Equal(["LỤC PHÉ BÔN False", "3 CÁI THÙNG False", "3 CÁI THÙNG True"], shownTexts);
        Assert.Equal(["LỤC PHÉ BÔN", "3 CÁI THÙNG"], ((int[])[0, 1]).Select(seat => GetTagText(seat, "special"))); // each name is back at its player's seat
        Assert.Equal([13, 13], ((int[])[0, 1]).Select(seat => Host.Find("hand" + seat).Get<SeatHand>().Codes.Count));
    }

    [Fact]
    public void A_hand_refused_after_the_reveal_cannot_be_sent_again()
    {
        Open();
        // Accepts the hand without answering, so that the refusal can be sent by hand after the
        // cards have been revealed. At that point offering "send" or "again" would make no sense.
        client.Server.OnPlayerCommand("SUBMIT", static (_, _) => { });
        Deal(ownCards);
        Host.Click("send");
        script.ShowHand(0, ownCards);
        Host.Advance(0.5);
        client.Connection!.Session!.Refuse("SUBMIT", "Hết giờ");
        Host.Advance(0.5);
        Assert.Equal((false, false), (Host.Find("send").Active, Host.Find("again").Active));
    }

    [Fact]
    public void The_comparison_begins_after_a_special_hand_has_been_shown()
    {
        Open();
        Deal(ownCards);
        script.ShowHand(0, ownCards, "SixPair");
        script.SendComparisons(CreateSide(1, "", 0, 1, 1, -1), CreateSide(2, "", 0, -1, -1, 1));
        script.ShowHand(1, otherCards); // arrives after the comparison, but is shown in it
        // The special hand is over by now and the first round is running, so slot 1 shows its
        // point for the back row. The own player is in no pair here, and the comparison of the two
        // others is shown instead.
        Host.Advance(4.5);
        Assert.Equal((false, "+ 1 Chi", 1f), (Host.Find("special hand").Active, GetTagText(1, "points"), Host.Find("hand1").Alpha));
        Assert.Contains(otherCards[0], Host.Find("hand1").Get<SeatHand>().Codes);
    }

    [Fact]
    public void A_hand_rearranged_by_the_server_is_shown_in_the_new_order()
    {
        Open();
        Deal(ownCards);
        script.SendComparisons(CreateSide(0, "", 0, 1, 1, -1), CreateSide(1, "", 0, -1, -1, 1));
        int[] serverCards = [.. ownCards.Reverse()];
        script.ShowHand(0, serverCards); // arrives after the comparison
        Host.Advance(1);
        // The seat shows the front row first, so the server's order is taken apart and put
        // together from the end: the last three cards, the middle five and then the first five.
        Assert.Equal([.. serverCards[10..], .. serverCards[5..10], .. serverCards[..5]], Host.Find("hand0").Get<SeatHand>().Codes);
    }

    [Fact]
    public void Hands_missing_from_the_deal_are_shown_face_down()
    {
        Open();
        // Slots 1 and 2 have no cards in this deal. They must still count as arranging, and slot 1
        // needs a hand that can be turned over later.
        script.StartMatch(MauBinhScript.CreateFaceUpRows(0, ownCards));
        Host.Advance(2);
        Assert.Equal(("Đang Xếp...", "Đang Xếp..."), (GetTagText(1, "status"), GetTagText(2, "status")));
        RevealAndCompare(CreateSide(0, "", 0, 1, 1, -1), CreateSide(1, "", 0, -1, -1, 1));
        Host.Advance(1);
        Assert.Contains(otherCards[0], Host.Find("hand1").Get<SeatHand>().Codes);
    }

    [Fact]
    public void The_comparison_ends_early_when_the_results_arrive()
    {
        Open();
        Deal(ownCards);
        RevealAndCompare(CreateSide(0, "", 0, 1, -1, 1), CreateSide(1, "", 0, -1, 1, -1), CreateSide(0, "", 0, -2, 0, 1), CreateSide(2, "", 0, 2, 0, -1));
        Host.Advance(1);
        script.EndMatch((0, 1, 600), (1, 2, 0), (2, 4, -600));
        // Four seconds are far less than the three rounds need, so the title can read "TỔNG KẾT"
        // only if the results cut the comparison short.
        Host.Advance(3);
        Assert.Equal(("TỔNG KẾT", "NHẤT"), (Host.Find("round").Get<Label>("title").Text, Host.Engine.Scenes.Current!.Get<MauBinhController>().Seats[0].StatusTag.Text));

        script.ShowHand(2, otherCards); // too late for the comparison
        Host.Advance(0.1);
        Assert.Contains(otherCards[0], Host.Find("hand2").Get<SeatHand>().Codes);
    }

    [Fact]
    public void A_late_reply_to_the_previous_hand_does_not_affect_the_next_hand()
    {
        Open();
        client.Server.OnPlayerCommand("SUBMIT", static (_, _) => { });
        Deal(ownCards);
        Host.Click("send");
        Host.Advance(1);
        // The next match starts while the first submission is unanswered. If the reply below were
        // credited to the new hand, that hand would be finished and the swap could not change its
        // label.
        Deal(ownCards); // although the reply has not arrived
        client.Connection!.Session!.Reply("SUBMIT");
        Host.Advance(1);
        Swap(9, 19);
        Assert.Equal("Binh lủng", RowNames[0]);
    }

    [Fact]
    public void A_spectator_sees_one_players_hand_compared_with_all_others()
    {
        Open(mySlot: -1);
        script.StartMatch([.. MauBinhScript.CreateFaceDownRows(0), .. MauBinhScript.CreateFaceDownRows(1)]);
        Host.Advance(2);
        Assert.Equal("Đang Xếp...", GetTagText(0, "status"));
        Assert.False(Host.Find("send").Active);
        RevealAndCompare(CreateSide(1, "", 0, 1, 1, -1), CreateSide(0, "", 0, -1, -1, 1));
        Host.Advance(1.7);
        // OwnPoints reads the tag at seat 0, which belongs to the player in slot 0 when the client
        // is watching.
        Assert.Equal(("+ 1 Chi", "-1 Chi"), (GetTagText(1, "points"), OwnPoints));
    }

    /// <summary>Servers can send any of these events.</summary>
    [Fact]
    public void Malformed_events_do_not_stop_the_match()
    {
        Open();
        script.SendComparisons(CreateSide(0, "", 0, 1, 1, 1), CreateSide(1, "", 0, -1, -1, -1)); // before any cards have been dealt
        Host.Advance(1);
        Deal(ownCards);
        // From here on the events are wrong in different ways: a slot without a seat, too few
        // cards, a code outside the deck, no sides, a side without an opponent, and sides with one
        // row instead of three. After them, a comparison names slot 2, whose player has left.
        script.ShowHand(7, ownCards);
        script.ShowHand(1, [1, 2]);
        script.ShowHand(1, [1, 2, 99]);
        script.SendComparisons();
        script.SendComparisons(CreateSide(0, "", 0, 1, 1, 1));
        script.SendComparisons(CreateSide(0, "", 0, 1), CreateSide(1, "", 0, -1));
        script.RemovePlayer(2);
        script.SendComparisons(CreateSide(0, "", 0, 1, 1, 1), CreateSide(2, "", 0, -1, -1, -1), CreateSide(0, "", 0, 1, 1, 1), CreateSide(1, "", 0, -1, -1, -1));
        Host.Advance(3);
        script.SendComparisons(CreateSide(0, "win3band", 3, 1, 1, 1), CreateSide(1, "lost3band", -3, -1, -1, -1)); // waits until the previous comparison is over
        Host.Advance(18);
        // Just the last comparison counts here: three rows plus three extra points make 6. Points
        // left over from the earlier ones would change the sum.
        Assert.Equal("+ 6 Chi", OwnPoints);
        script.EndMatch((0, 1, 600), (1, 4, -400), (2, 4, -200), (3, 7, 0));
        Host.Advance(1);
        // Slot 2 has left and slot 3 was never taken, so their results must give no status.
        Assert.Equal(["NHẤT", "BÉT", "", ""], Host.Engine.Scenes.Current!.Get<MauBinhController>().Seats.Select(seat => seat.StatusTag.Text));
        Assert.Equal("+600", Host.Find("seat0/change").Get<Label>().Text);
    }

    [Fact]
    public void A_new_match_begins_with_a_clear_table()
    {
        Open();
        Deal(ownCards);
        script.ShowHand(1, otherCards, "SixPair");
        Host.Advance(0.1);
        // Starts a match 0.1 seconds after a special hand, with the fading of the others under
        // way. If that fade went on, the hand at seat 2 would not be fully visible.
        Deal(ownCards); // while the other hands fade out
        Assert.Equal(1, Host.Find("hand2").Alpha);
        script.ShowHand(1, otherCards, "SixPair");
        Host.Advance(1.2);
        Assert.Equal("LỤC PHÉ BÔN", Host.Find("special hand/ribbon").Get<Label>("title").Text);
        Deal(otherCards);
        Assert.False(Host.Find("special hand").Active);
        Assert.Equal("Đang Xếp...", GetTagText(1, "status"));

        RevealAndCompare(CreateSide(0, "lost3band", -3, -1, -1, -1), CreateSide(1, "win3band", 3, 1, 1, 1));
        Host.Advance(7);
        Assert.True(Host.Find("collapse").Active);
        script.EndMatch((1, 1, 600), (0, 4, -600));
        Deal(ownCards);
        Assert.Equal((false, "", 13), (Host.Find("collapse").Active, OwnPoints, Hand.Cards.Count));
        // Gives steps left over from the comparison time to run. None may touch the new hand,
        // whose rows must still have their names.
        Host.Advance(8);
        Assert.Equal(["Cù lũ", "Sảnh", "Đôi"], RowNames);
    }

    [Theory]
    [InlineData(60, 13, true)]
    [InlineData(4, 0, false)] // the hands are being sent
    public void A_returning_player_sees_their_hand_only_if_enough_time_remains(int seconds, int cardCount, bool hasClock)
    {
        Open();
        script.Board = [.. MauBinhScript.CreateFaceUpRows(0, ownCards), .. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)];
        script.Turn = (-1, seconds, 0);
        // Opens the table again with the match already on the board. Four seconds before the end
        // falls into the time in which hands are sent automatically, so the client gets neither
        // cards nor a clock and must not submit anything. The reveal and the results afterwards
        // must still work.
        script.OpenTable("MauBinh");
        Host.Advance(0.5);
        Assert.Equal((cardCount, hasClock, ""), (Hand.Cards.Count, Host.Engine.Scenes.Current!.Get<MauBinhController>().Seats[1].HasClock, GetTagText(1, "status"))); // the other player may have finished already
        Assert.Empty(sentHands);
        script.ShowHand(1, otherCards);
        script.EndMatch((1, 1, 600), (0, 4, -600));
        Host.Advance(1);
        Assert.Equal(otherCards.Order(), Host.Find("hand1").Get<SeatHand>().Codes.Order());
    }

    [Theory]
    [InlineData(4, true)]
    [InlineData(0, true)] // the hands are being compared, or the clock has not started yet
    [InlineData(4, false)]
    public void A_player_who_returns_too_late_to_see_their_hand_cannot_leave(int seconds, bool isDealt)
    {
        Open();
        script.Board = [.. MauBinhScript.CreateFaceUpRows(0, isDealt ? ownCards : []), .. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)];
        script.Turn = (-1, seconds, 0);
        MauBinhController table = script.OpenTable("MauBinh").Get<MauBinhController>();
        // Asks to leave. With cards dealt to the player, the request is noted in regQuit and the
        // table stays open, even though the hand itself is not shown. Without cards the client
        // goes back to the list of tables.
        table.showNoti();
        Host.Advance(0.5);
        Assert.Equal((isDealt, isDealt ? "MauBinh" : "TableList"), (table.regQuit, Host.Engine.Scenes.CurrentName));
    }

    [Fact]
    public void A_player_reseated_before_the_clock_starts_can_arrange_their_hand()
    {
        Open();
        script.StartMatch([.. MauBinhScript.CreateFaceUpRows(0, ownCards), .. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)]);
        script.Players[0] = new(3, "maytrang", 1_000);
        (script.MySlot, script.Board) = (3, [.. MauBinhScript.CreateFaceUpRows(3, ownCards), .. MauBinhScript.CreateFaceDownRows(1), .. MauBinhScript.CreateFaceDownRows(2)]);
        // The player moves from slot 0 to 3 between the deal and the first clock event. The
        // script's players and board were changed beforehand, so that what the server reports
        // about the table already has the cards in the new slot.
        script.RemovePlayer(0);
        script.SeatPlayer(new(3, "maytrang", 1_000));
        Host.Advance(0.5);
        script.Turn = (-1, 120, 0);
        script.SetTurn(-1, 120);
        Host.Advance(0.5);
        Assert.Equal((13, true, true), (Hand.Cards.Count, Host.Find("send").Active, Host.Engine.Scenes.Current!.Get<MauBinhController>().Seats[0].HasClock));
        // About three and a half seconds are left, so the hand must have gone out by itself, and
        // just once despite the change of seat.
        Host.Advance(116);
        Assert.Single(sentHands);
    }
}
