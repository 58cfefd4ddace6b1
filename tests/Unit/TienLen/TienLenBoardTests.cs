/*
 * Tests the second design of the Tiến Lên table: moving and sorting the own hand, the invite
 * panel, earlier plays left in view, status tags, and sounds. The constructor opens the table and
 * deals a hand of five cards to slot 0, so every test starts in a running match with two
 * opponents. From there the script sends server events, Host supplies clicks, drags and time, and
 * the checks read the nodes on the screen. The last tests change the script or the session and
 * open the table again, since those values are read on opening.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Games.TienLen;
using Korval.Games.TienLen.Board;

namespace Korval.Tests.TienLen;

/// <summary>Features that only the second design of the Tiến Lên table has.</summary>
public sealed class TienLenBoardTests : IDisposable
{
    private readonly TestClient client = new();
    private readonly TableScript script;
    private readonly OwnHand hand;

    public TienLenBoardTests()
    {
        client.LogIn();
        // The design is chosen when the game is registered, so this must come before OpenTable.
        // The type check below makes sure that the tests don't run on the other table.
        TienLenGame.Add(Host.Engine, usesSecondBoard: true);
        script = new(client, 0, new(0, "maytrang", 100, IsTableOwner: true), new(1, "tom", 100), new(2, "cua", 100));
        Assert.IsType<BoardManager>(script.OpenTable("TLMN").Get<TLMNControler>());
        hand = Host.Find("hand").Get<OwnHand>();
        // The own cards are 2, 15, 28, 41 and 3, left unsorted so that a change of order can be
        // seen. The opponents get only a count, as their cards are hidden. The 1.5 seconds after
        // this let the dealing finish.
        script.StartMatch(new(0, 1, 2, 15, 28, 41, 3), new(1, 1) { Count = 13 }, new(2, 1) { Count = 13 });
        Host.Advance(1.5);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private int[] Codes => [.. hand.Cards.Select(card => card.Code)];

    /// <summary>
    /// Takes a point 40 to the left of the centre, clear of a next card that may lie over the right
    /// side.
    /// </summary>
    private Vector2 GetPointOnCard(int code) => TestHost.GetCentre(hand.Cards.First(card => card.Code == code).Node) - new Vector2(40, 0);

    [Theory]
    [InlineData(100, 20, "2 28 15 41 3")]
    [InlineData(900, 20, "2 28 41 3 15")]
    [InlineData(-900, 20, "15 2 28 41 3")]
    [InlineData(10, 20, "2 15 28 41 3")]
    [InlineData(100, 5, "2 15 28 41 3")] // a drag as short as this counts as a click
    public void A_dragged_card_is_inserted_between_other_cards(int distance, int frames, string expected)
    {
        // Selects the card first, to show that dragging clears the selection. In the case of 5
        // frames the drag counts as a second click, which takes the selection back, so the list is
        // empty there too.
        Host.ClickAt(GetPointOnCard(15));
        Host.Advance(0.2);
        // A distance of 100 carries card 15 past 28 only, while 10 is too little to change places.
        // At 900 or -900 it stops at the end of the hand.
        Host.Drag(GetPointOnCard(15), GetPointOnCard(15) + new Vector2(distance, 0), frames);
        Host.Advance(0.5);
        Assert.Equal(expected, string.Join(' ', Codes));
        // The order in the list and the order on the screen must agree, or a click would hit
        // another card than the one seen.
        Assert.Equal(Codes, hand.Cards.OrderBy(card => card.Node.X).Select(card => card.Code));
        Assert.Empty(hand.SelectedCodes);

        // Moves 12 to the side within 3 frames. So slight a slip of the finger is still a click
        // and selects the card.
        Host.Drag(GetPointOnCard(28), GetPointOnCard(28) + new Vector2(12, 0), 3);
        Assert.Equal([28], hand.SelectedCodes);
    }

    [Fact]
    public void A_touch_cancelled_by_the_system_does_not_move_the_dragged_card()
    {
        Vector2 position = GetPointOnCard(28);
        Host.Engine.Input.Press(position, pointerId: 1);
        Host.Engine.Input.Move(position + new Vector2(20, 0), pointerId: 1);
        // Half a second makes this more than a click, so the release decides what happens to the
        // card.
        Host.Advance(0.5);
        // A release at Pointer.Outside stands for a touch taken away by the system. The card must
        // go back and the order stay as dealt.
        Host.Engine.Input.Release(Pointer.Outside, pointerId: 1);
        Host.RunFrame();
        Assert.Equal([2, 15, 28, 41, 3], Codes);
    }

    [Fact]
    public void Clicking_a_name_in_the_invite_panel_invites_that_player()
    {
        Host.Click("TLMN/invite");
        Host.Advance(0.5);
        Host.Click(Host.Find("invite panel/players/content").Children[1]);
        Host.RunFrame();
        Assert.Equal("invite cua", client.Panels.ShownTexts[^1]);
        // The row of the invited player is locked, so he can't be asked twice, while the others
        // remain usable.
        Assert.Equal([true, false, true], Host.Find("invite panel/players/content").Children.Select(static row => row.Get<Button>().Usable));
        Host.PressKey(Key.Escape);
        Host.Advance(0.5);
        Assert.False(Host.Find("invite panel").Active);
    }

    [Fact]
    public void A_failed_search_for_players_to_invite_can_be_repeated()
    {
        // Null stands for a search that failed, unlike an empty list. The button to repeat it has
        // to vanish once names have arrived.
        client.Panels.PlayersToInvite = null;
        Host.Click("TLMN/invite");
        Host.Advance(0.5);
        client.Panels.PlayersToInvite = ["tom"];
        Host.Click("invite panel/again");
        Host.RunFrame();
        Assert.Single(Host.Find("invite panel/players/content").Children);
        Assert.False(Host.Find("invite panel/again").Active);
    }

    [Fact]
    public void The_hand_is_sorted_only_after_a_press_on_the_sort_button()
    {
        // The reply only confirms the request. The new order comes as a separate SET_CARDS event,
        // so it can arrive unasked or too late, and both cases are tried below.
        client.Server.OnPlayerCommand("SORT_CARD", (session, _) => session.Reply("SORT_CARD"));
        int[] order = [41, 28, 15, 3, 2];
        SendSortedOrder();
        Host.Advance(0.6);
        Assert.Equal([2, 15, 28, 41, 3], Codes); // the player has not pressed the button

        // Sorting exchanges the cards but keeps the places, so the same positions must be found
        // again afterwards.
        float[] cardPositions = [.. hand.Cards.Select(card => card.Node.X)];
        Host.Click("sort");
        Host.Advance(0.1);
        SendSortedOrder();
        Host.Advance(1);
        Assert.Equal(order, Codes);
        Assert.Equal(cardPositions, hand.Cards.Select(card => card.Node.X));

        Host.Click("sort");
        Host.Advance(0.1);
        SendSortedOrder();
        // The new hand has five cards as well, so its places can be compared with the old ones.
        // They would be wrong if the table had measured them while the cards were still moving.
        script.StartMatch(new ScriptedCardGroup(0, 1, 4, 5, 6, 7, 8)); // before the hand has spread out again
        Host.Advance(1.5);
        Assert.Equal(cardPositions, hand.Cards.Select(card => card.Node.X));
        Host.Click("sort");
        // The same five codes in another order: if the late event were applied, the hand would
        // read 41 28 15 3 2. Comparing the codes alone would not reveal that it is out of date.
        script.StartMatch(new ScriptedCardGroup(0, 1, 2, 3, 15, 28, 41));
        SendSortedOrder(); // this order belongs to the previous hand
        Host.Advance(2);
        Assert.Equal([2, 3, 15, 28, 41], Codes);
        // With the last cards gone there is nothing to sort, and the button hides.
        script.PlayCards(0, 2, 3, 15, 28, 41);
        Host.Advance(0.1);
        Assert.False(Host.Find("sort").Active);

        void SendSortedOrder() => script.SendEvent("SET_CARDS", message => message.WriteByte(0).WriteByte(1).WriteByte(-1).WriteByteList(order));
    }

    [Fact]
    public void Cards_played_earlier_in_a_round_stay_visible_behind_the_latest_cards()
    {
        script.PlayCards(1, 16, 29);
        Host.Advance(1);
        Vector2[] firstCardPositions = GetCardPositions();
        script.PlayCards(2, 17, 30);
        Host.Advance(1);
        // The first two children are still the cards of the first play, since new ones are added
        // at the end. A play by another player shifts them by 90.
        Assert.Equal(firstCardPositions.Select(static position => position + new Vector2(0, 90)), GetCardPositions()[..2]); // the first cards have only moved back
        script.PlayCards(0, 28, 41);
        Host.Advance(1);
        Assert.Equal([16, 29, 17, 30, 28, 41], Host.Find("plays").Children.Select(card => card.Get<CardView>().Code));
        script.SendEvent("CLEAR_CARDS");
        Host.Advance(0.5);
        Assert.Empty(Host.Find("plays").Children);

        Vector2[] GetCardPositions() => [.. Host.Find("plays").Children.Select(static card => card.Position)];
    }

    [Fact]
    public void Status_tags_show_how_each_player_won_or_lost()
    {
        // An attribute set before the end decides the tag, whatever the place or the Gold: slot 0
        // comes second with 0 Gold and still reads "THẮNG TRẮNG".
        script.SetAttribute(1, "white_win");
        script.SetAttribute(2, "freeze");
        script.SetAttribute(0, "white_win", 3);
        script.EndMatch((0, 2, 0), (1, 1, 50), (2, 4, -50));
        Host.Advance(0.3);
        Assert.Equal(["THẮNG TRẮNG", "THẮNG TRẮNG", "CÓNG"], GetStatusTexts());
        Host.Advance(6);
        Assert.Equal("CÓNG", GetStatusTexts()[2]); // the result stays until the next match
        // A new match must forget the attributes. The same three players then get plain tags,
        // "Thắng" for place 1 and "Thua" for places 2 and 4.
        script.StartMatch(new ScriptedCardGroup(0, 1, 4));
        List<string> playedSounds = [];
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        script.EndMatch((0, 1, 50), (1, 2, -20), (2, 4, -30));
        Host.Advance(0.3);
        Assert.Equal(["Thắng", "Thua", "Thua"], GetStatusTexts());
        Assert.Equal(["win"], playedSounds);
        Assert.Contains("20 coins volcano", client.Panels.ShownTexts);

        // The own slot is 0, so the first three seats match slots 0 to 2.
        string[] GetStatusTexts() => [.. Host.Find("buttons").FindUpwards<TLMNControler>()!.Seats.Take(3).Select(seat => seat.StatusTag.Text)];
    }

    [Theory]
    [InlineData(8, "", "")]
    [InlineData(1, "Thua", "")] // the player has not read the results yet
    public void Results_already_read_disappear_when_a_new_player_sits_down(double readingSeconds, string textAfterNewPlayer, string finalText)
    {
        script.EndMatch((0, 1, 50), (1, 2, -50));
        Host.Advance(readingSeconds);
        // Only the balance is new, so the result stays even after 8 seconds. The guest at slot 3
        // is really new: after 8.3 seconds he clears the tag, after 1.3 he does not, and it then
        // goes by itself within the next 8.
        script.SeatPlayer(new(1, "tom", 50)); // the same player with a new balance
        Host.Advance(0.3);
        Assert.Equal("Thua", GetStatusText());
        script.SeatPlayer(new(3, "oc", 100));
        Host.Advance(0.3);
        Assert.Equal(textAfterNewPlayer, GetStatusText());
        Host.Advance(8);
        Assert.Equal(finalText, GetStatusText());

        string GetStatusText() => Host.Find("buttons").FindUpwards<TLMNControler>()!.Seats[1].StatusTag.Text;
    }

    [Fact]
    public void Cards_played_in_quick_succession_make_only_one_landing_sound()
    {
        List<string> playedSounds = [];
        Host.Engine.Sounds.Played += (name, _) => playedSounds.Add(name);
        script.PlayCards(1, 7);
        Host.Advance(0.1);
        script.PlayCards(2, 8);
        Assert.Single(playedSounds); // the second card waits until the first one has landed
        Host.Advance(1);
        // Two throws and one landing make 3 sounds. The play of card 9 comes alone and adds one of
        // each, which makes 5.
        Assert.Equal(2 + 1, playedSounds.Count); // all cards make a sound when they are thrown, but only the first ones when they land
        script.PlayCards(1, 9);
        Host.Advance(1);
        Assert.Equal(3 + 2, playedSounds.Count);
    }

    [Fact]
    public void A_spectator_sees_the_cards_of_a_running_match()
    {
        (script.MySlot, script.ReportsRunningMatch, script.Board) = (-1, false, [new(0, 1) { Count = 5 }, new(-1, 1, 12, 25)]);
        // The script reports no running match, yet its board holds five hidden cards for slot 0
        // and two open ones under slot -1, which is nobody's hand but the middle of the table. A
        // watcher must see both.
        script.OpenTable("TLMN");
        Assert.Equal((5, 2), (Host.Find("pile0").Get<HandPile>().Count, Host.Find("plays").Get<PlayArea>().CardCount));
        script.SendEvent("SET_TURN", message => message.WriteByte(-2).WriteShort(5)); // without the optional elapsed time
        Host.Advance(0.1);
        Assert.Equal("CHUẨN BỊ", Host.Find("countdown").Get<Label>().Text);
    }

    [Fact]
    public void The_tables_client_mode_is_sent_to_the_server_when_the_table_opens()
    {
        client.Session.table = client.Session.table! with { ClientMode = 1 };
        // Stays null if the command is not sent at all, which a 0 could not tell apart from a real
        // mode.
        int? mode = null;
        client.Server.OnPlayerCommand("SET_CLIENT_MODE", (session, request) =>
        {
            mode = request.ReadByte();
            session.Reply("SET_CLIENT_MODE");
        });
        script.OpenTable("TLMN");
        Assert.Equal(1, mode);
    }

    [Fact]
    public void Players_are_shown_even_if_the_table_data_has_no_cards()
    {
        (script.ReportsRunningMatch, script.BoardWriter) = (false, static _ => { });
        // The board writer adds nothing, so the data end where the cards would begin. The players
        // come before that and must be seated all the same.
        script.OpenTable("TLMN");
        Assert.Equal(3, Host.Find("buttons").FindUpwards<TLMNControler>()!.Seats.Count(static seat => seat.Player != null));
    }
}
