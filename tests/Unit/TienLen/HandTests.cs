/*
 * Follows the player's own hand on the first Tiến Lên board through choosing, dragging, playing
 * and dealing. The constructor records the bytes of each FIRE_CARD, opens the table with the
 * player in slot 1 and deals him seven known cards. Tests tap and drag at places computed from the
 * cards themselves, while the script sends the server's moves, often in the middle of a drag.
 * Several replace the handler of FIRE_CARD with one that gives no answer, to keep a play pending.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Games.TienLen;

namespace Korval.Tests.TienLen;

/// <summary>The own cards, from the deal until they are played.</summary>
public sealed class HandTests : IDisposable
{
    /// <summary>
    /// The order matters: expected hands and sent bytes below are worked out from it.
    /// </summary>
    private static readonly int[] dealt = [2, 15, 28, 41, 3, 16, 29];
    private readonly TestClient client = new();
    private readonly List<byte[]> fired = [];
    private readonly TableScript script;
    private readonly TLMNControler table;
    private readonly OwnHand hand;

    public HandTests()
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        // The names given to EnterState come from this list; the state decides how a play is sent.
        script = new(client, 1, new Guest(0, "ca", 100), new Guest(1, "maytrang", 200)) { States = [("turn", 0), ("one", 1)] };
        client.Server.OnPlayerCommand("FIRE_CARD", (session, request) =>
        {
            // The size is taken before the first read, as reading uses up the remaining bytes.
            byte[] bytes = new byte[request.RemainingBytes];
            for (int i = 0; i < bytes.Length; i++)
            {
                bytes[i] = (byte)request.ReadByte();
            }

            fired.Add(bytes);
            session.Reply("FIRE_CARD");
        });
        table = script.Open("TLMN").Get<TLMNControler>();
        hand = Host.Find("hand").Get<OwnHand>();
        script.Start(new Held(1, 1, dealt), new Held(0, 1) { Count = 13 });
        Host.Advance(1.5);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private int[] Codes => [.. hand.Cards.Select(card => card.Code)];

    private Vector2 Place(int code) => TestHost.MiddleOf(hand.Cards.First(card => card.Code == code).Node) - new Vector2(40, 0);

    /// <summary>
    /// Each place is looked up just before its click, because an earlier tap may have moved the
    /// cards.
    /// </summary>
    private void Tap(params int[] codes)
    {
        foreach (int code in codes)
        {
            Host.ClickAt(Place(code));
        }
    }

    /// <summary>
    /// 41 is tapped twice and so drops out, leaving 29, 15 and 3, which lie in the hand as 15, 3,
    /// 29. In "turn" these codes follow a 0 and their count, 3; in "one" only the first of them,
    /// 15, is sent.
    /// </summary>
    [Theory]
    [InlineData("turn", new byte[] { 0, 3, 15, 3, 29 })]
    [InlineData("one", new byte[] { 15 })]
    public void Chosen_cards_are_sent_in_hand_order(string state, byte[] expected)
    {
        script.EnterState(state);
        Tap(29, 15, 3, 41, 41);
        table.stateBtnsAction("fire");
        Assert.Equal(expected, Assert.Single(fired));
    }

    [Fact]
    public void Tapped_twice_at_its_lower_edge_a_card_rises_and_the_one_behind_it_stays()
    {
        Vector2 edge = Place(28) - new Vector2(0, 80);
        Host.ClickAt(edge);
        Host.Advance(0.15);
        // Some card still lies under the point after the first has risen, so the second click does
        // hit the hand and yet must choose nothing else.
        Assert.IsType<HandCard>(Host.Engine.Input.NodeAt(edge)!.Get<HandCard>());
        Host.ClickAt(edge);
        Assert.Equal([28], hand.SelectedCodes);
    }

    /// <summary>
    /// The play of the first match is never answered. Its refusal arrives after the pass in the
    /// second match; if it were taken for an answer there, the buttons would open again and the
    /// second click would raise the count to 2.
    /// </summary>
    [Fact]
    public void A_play_that_is_refused_in_the_next_match_means_nothing_there()
    {
        int passed = 0;
        client.Server.OnPlayerCommand("FIRE_CARD", static (_, _) => { });
        client.Server.OnPlayerCommand("PASS_TURN", (_, _) => passed++);
        script.EnterState("turn");
        Tap(15);
        Host.Click("fire");
        script.Start(new Held(1, 1, dealt), new Held(0, 1) { Count = 13 });
        Host.Advance(1.5);
        script.EnterState("turn");
        Tap(15);
        Host.Click("pass");
        client.Link!.Session!.Refuse("FIRE_CARD", "Hết giờ.");
        Host.Advance(0.1);
        Assert.Equal(0, hand.Cards.First(static card => card.IsSelected).Node.Rotation); // it does not shake its head
        Host.Click("pass");
        Assert.Equal(1, passed);
    }

    /// <summary>
    /// While the play is unanswered, the pass button must send nothing however long it takes. The
    /// refusal alone gives the turn back.
    /// </summary>
    [Fact]
    public void Who_has_played_far_from_the_server_can_pass_only_when_that_was_refused()
    {
        int passed = 0;
        client.Server.OnPlayerCommand("FIRE_CARD", static (_, _) => { });
        client.Server.OnPlayerCommand("PASS_TURN", (_, _) => passed++);
        script.EnterState("turn");
        Tap(15);
        Host.Click("fire");
        Host.Advance(1);
        Host.Click("pass");
        Host.Advance(1);
        Assert.Equal(0, passed);

        client.Link!.Session!.Refuse("FIRE_CARD", "Bài của bạn chưa chặn được bài trên bàn.");
        Host.Advance(0.5);
        Host.Click("pass");
        Host.Advance(0.1);
        Assert.Equal(1, passed);
    }

    [Fact]
    public void By_keyboard_Enter_takes_the_raised_card_and_presses_the_button_that_plays_it()
    {
        script.EnterState("turn");
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        Assert.Equal((1, 0), (hand.SelectedCodes.Count, fired.Count));
        Button fire = Host.Find("fire").Get<Button>();
        // At most 30 presses, so a button that cannot be reached by Tab fails the test instead of
        // hanging it.
        for (int i = 0; i < 30 && !fire.IsFocused; i++)
        {
            Host.PressKey(Key.Tab);
        }

        Host.PressKey(Key.Enter);
        Assert.Equal((0, 1), (client.Panels.Said.Count, fired.Count));
    }

    [Fact]
    public void Without_a_choice_nothing_is_sent_and_a_double_press_sends_once()
    {
        script.EnterState("turn");
        // Although its state is Disabled, the fire button still reacts to a click, with a hint
        // instead of a request.
        Assert.Equal((ControlState.Disabled, false), (Host.Find("fire").Get<Button>().State, Host.Find("unselect").Get<Button>().AcceptsInput));
        Host.Click("fire");
        Assert.Equal(["Bạn chưa chọn bài"], client.Panels.Said);

        Tap(15);
        Host.Click("unselect");
        Assert.Empty(hand.SelectedCodes);
        Tap(15);
        Vector2 button = TestHost.MiddleOf(Host.Find("fire"));
        // Press and release go straight to the input, with no frame between the two rounds, so the
        // second comes before any answer could have arrived.
        for (int i = 0; i < 2; i++)
        {
            Host.Engine.Input.Press(button);
            Host.Engine.Input.Release(button);
        }

        Host.Frame();
        Assert.Single(fired);
        Host.Advance(0.1);
        Assert.True(Host.Find("fire").Get<Button>().AcceptsInput); // and can be pressed again after the answer
    }

    /// <summary>
    /// On this board a drop exchanges two cards and moves no others: 2 and 41 trade places and 15
    /// and 28 stay between them. The new order is checked without any waiting, before the movement
    /// is over.
    /// </summary>
    [Fact]
    public void A_drag_swaps_two_cards_at_once_and_a_chosen_one_stays_chosen()
    {
        Tap(2);
        Host.Drag(Place(2), Place(41), 8);
        Assert.Equal([41, 15, 28, 2, 3, 16, 29], Codes);
        Assert.Equal([2], hand.SelectedCodes);

        Host.Drag(Place(15), new(853, 700), 8); // over no card: back it goes
        Host.Drag(Place(3), Place(3) + new Vector2(14, 8), 8); // and over its own gap
        Host.Advance(0.5);
        Assert.Equal([41, 15, 28, 2, 3, 16, 29], Codes);
        Assert.Equal(Codes, hand.Cards.OrderBy(card => card.Node.X).Select(card => card.Code));
    }

    /// <summary>
    /// The same slide is a tap when it lasts 3 frames and a given-up drag when it lasts 30. Had the
    /// second counted as a tap, 28 would no longer be chosen.
    /// </summary>
    [Fact]
    public void A_tap_that_slides_chooses_its_card_and_leaves_the_next_one_where_it_can_be_tapped()
    {
        Host.Drag(Place(28), Place(28) + new Vector2(12, 5), 3);
        Host.Advance(0.05);
        Tap(41);
        Assert.Equal([28, 41], hand.SelectedCodes);
        Host.Drag(Place(28), Place(28) + new Vector2(12, 5), 30); // held for a while: he has thought better of moving it
        Assert.Equal([28, 41], hand.SelectedCodes);
    }

    /// <summary>
    /// The pending drag is completed before the play is carried out: exchanging 15 and 3 gives 2 3
    /// 28 41 15 16 29, and taking out 15 and 41 leaves 2 3 28 16 29. The release that comes
    /// afterwards must do nothing.
    /// </summary>
    [Fact]
    public void A_play_in_the_middle_of_a_drag_ends_it_and_the_hand_goes_on()
    {
        Host.Drag(Place(15), Place(3), 8, release: false);
        script.Move(1, 15, 41);
        Host.Advance(0.5);
        Assert.Equal([2, 3, 28, 16, 29], Codes);
        Assert.Equal(2, Host.Find("plays").Get<PlayArea>().CardCount);

        Host.Engine.Input.Release(new(853, 400));
        Host.Advance(0.1);
        Tap(28);
        Assert.Equal([28], hand.SelectedCodes);
    }

    /// <summary>
    /// The exchange puts 15 first; then 2, 41 and 28 leave in turn, and the unknown 51 is passed
    /// over without stopping the rest.
    /// </summary>
    [Fact]
    public void Plays_and_reveals_keep_their_order_and_a_deal_forgets_them()
    {
        Host.Drag(Place(2), Place(15), 8);
        script.Move(1, 2);
        script.Move(1, 41, 51); // 51 is not in the hand
        script.Show(1, 28);
        Host.Advance(1);
        Assert.Equal([15, 3, 16, 29], Codes);
        Assert.False(hand.IsDragging);

        Host.Drag(Place(15), Place(3), 8);
        script.Move(1, 16);
        // The play of 16 is still waiting when this deal arrives. Carried out later, it would take
        // the new 16 out of the hand.
        script.Start(new Held(1, 1, 16, 17));
        Host.Advance(1);
        Assert.Equal([16, 17], Codes);
    }

    /// <summary>
    /// While the own play of 2 waits, the events behind it have to wait too. Had CLEAR_CARDS gone
    /// ahead, 2 and 51 would still be lying on the table.
    /// </summary>
    [Fact]
    public void Nobody_overtakes_the_players_own_play()
    {
        Host.Drag(Place(2), Place(15), 8);
        script.Move(1, 2); // waits until the two cards have changed places
        script.Move(0, 51);
        script.Push("CLEAR_CARDS");
        script.Move(1, 41);
        script.Move(0, 50);
        Host.Advance(1);
        Node[] plays = [.. Host.Find("plays").Children];
        Assert.Equal([41, 50], plays.Select(card => card.Get<CardView>().Code));
    }

    [Fact]
    public void A_hand_lies_where_its_game_says_and_takes_single_cards()
    {
        int changes = 0;
        hand.Changed = () => changes++;
        hand.Layout = (index, _) => CardPosition.At(551 + index % 3 * 117, 536 + index / 3 * 108, 137); // rows of three
        hand.CanSelect = false;
        // Only changes from here on are counted: the drag, Add and SetOrder make the 3 expected
        // below.
        changes = 0;
        Host.Advance(0.5);
        // The first column has X = 551 and the second 668, so the limit of 640 picks the indexes
        // 0, 3 and 6.
        Assert.Equal([2, 41, 29], hand.Cards.Where(card => card.Node.X < 640).Select(card => card.Code));
        Tap(15);
        Assert.Empty(hand.SelectedCodes);
        Host.Drag(Place(2), Place(29), 8); // from the first row to the last
        Host.Advance(0.5);
        Assert.Equal([29, 15, 28, 41, 3, 16, 2], Codes);

        hand.Add(51, CardPosition.At(0, 0, 80), index: 1, turnOver: true);
        // The named cards come first in the given order, and the rest follow as they lay: 29, 51,
        // 28, 41, 16.
        hand.SetOrder([2, 3, 15]);
        Host.Advance(0.5);
        Assert.Equal([2, 3, 15, 29, 51, 28, 41, 16], Codes);
        Assert.Equal(Codes, hand.Node.Children.Select(card => card.Get<CardView>().Code)); // later ones in front
        Assert.Equal(3, changes);
        hand.CanMove = false;
        Host.Drag(Place(2), Place(3), 8);
        Assert.Equal(2, Codes[0]);
    }
}
