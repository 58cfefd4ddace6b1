/*
 * Tests what the local player can do with the cards in hand: select, drag, play and pass, by mouse
 * and by keyboard. xUnit creates a new instance for each test case, so every case starts with the
 * constructor's logged-in client, scripted table and freshly dealt match. A test then acts through
 * the simulated pointer or keys, or lets the script send server events, and checks the hand, the
 * table or the requests that reached the server. Time is simulated, so a test advances the host
 * before it checks what an animation or a reply has changed.
 */
using System.Numerics;
using Korval.CardTable;
using Korval.Games.TienLen;

namespace Korval.Tests.TienLen;

/// <summary>The player's own cards, from the deal until they are played.</summary>
public sealed class TienLenHandTests : IDisposable
{
    /// <summary>
    /// Codes 13 apart have the same rank, so these are four cards of one rank followed by three of
    /// the next. The expected lists below depend on this order.
    /// </summary>
    private static readonly int[] dealtCards = [2, 15, 28, 41, 3, 16, 29];
    private readonly TestClient client = new();
    private readonly List<byte[]> sentCards = [];
    private readonly TableScript script;
    private readonly TLMNControler table;
    private readonly OwnHand hand;

    public TienLenHandTests()
    {
        client.LogIn();
        TienLenGame.Add(Host.Engine);
        script = new(client, 1, new ScriptedPlayer(0, "ca", 100), new ScriptedPlayer(1, "maytrang", 200)) { States = [("turn", 0), ("one", 1)] };
        // Records the raw payload and replies at once. Tests that need an unanswered request
        // replace this handler with one that does not reply.
        client.Server.OnPlayerCommand("FIRE_CARD", (session, request) =>
        {
            byte[] bytes = new byte[request.RemainingBytes];
            for (int i = 0; i < bytes.Length; i++)
            {
                bytes[i] = (byte)request.ReadByte();
            }

            sentCards.Add(bytes);
            session.Reply("FIRE_CARD");
        });
        table = script.OpenTable("TLMN").Get<TLMNControler>();
        hand = Host.Find("hand").Get<OwnHand>();
        script.StartMatch(new ScriptedCardGroup(1, 1, dealtCards), new ScriptedCardGroup(0, 1) { Count = 13 });
        Host.Advance(1.5);
    }

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private int[] Codes => [.. hand.Cards.Select(card => card.Code)];

    /// <summary>
    /// Aims 40 units left of the centre, because later cards lie in front and can cover the right
    /// part of earlier ones. The position is read at the time of the call, so fetch it again after
    /// a card has moved. A code that is not in the hand throws.
    /// </summary>
    private Vector2 GetPointOnCard(int code) => TestHost.GetCentre(hand.Cards.First(card => card.Code == code).Node) - new Vector2(40, 0);

    private void ClickCards(params int[] codes)
    {
        foreach (int code in codes)
        {
            Host.ClickAt(GetPointOnCard(code));
        }
    }

    /// <summary>
    /// The clicks come as 29, 15, 3, but the hand holds 15, 3, 29, and that order is sent; 41 is
    /// clicked twice and so deselected again. In "turn" the count 3 precedes the cards. In "one"
    /// just the first selected card in hand order is sent: 15, although 29 was clicked first.
    /// </summary>
    [Theory]
    [InlineData("turn", new byte[] { 0, 3, 15, 3, 29 })]
    [InlineData("one", new byte[] { 15 })]
    public void Selected_cards_are_sent_in_the_order_of_the_hand(string state, byte[] expected)
    {
        script.EnterState(state);
        ClickCards(29, 15, 3, 41, 41);
        table.stateBtnsAction("fire");
        Assert.Equal(expected, Assert.Single(sentCards));
    }

    [Fact]
    public void A_double_click_on_a_cards_lower_edge_selects_only_that_card()
    {
        Vector2 edge = GetPointOnCard(28) - new Vector2(0, 80);
        Host.ClickAt(edge);
        Host.Advance(0.15);
        // Makes sure that a card still lies under the point after the first click has had time to
        // take effect. Otherwise the second click would hit nothing and prove nothing.
        Assert.IsType<HandCard>(Host.Engine.Input.FindNodeAt(edge)!.Get<HandCard>());
        Host.ClickAt(edge);
        Assert.Equal([28], hand.SelectedCodes);
    }

    /// <summary>
    /// Neither request gets a reply: the play is open when the second match starts, and the pass is
    /// open when the refusal of the play arrives. Two clicks on pass must still give one request,
    /// so the late refusal may not release the pass.
    /// </summary>
    [Fact]
    public void A_refusal_from_the_previous_match_does_not_affect_the_new_match()
    {
        int sentPasses = 0;
        client.Server.OnPlayerCommand("FIRE_CARD", static (_, _) => { });
        client.Server.OnPlayerCommand("PASS_TURN", (_, _) => sentPasses++);
        script.EnterState("turn");
        ClickCards(15);
        Host.Click("fire");
        script.StartMatch(new ScriptedCardGroup(1, 1, dealtCards), new ScriptedCardGroup(0, 1) { Count = 13 });
        Host.Advance(1.5);
        script.EnterState("turn");
        ClickCards(15);
        Host.Click("pass");
        client.Connection!.Session!.Refuse("FIRE_CARD", "Hết giờ.");
        Host.Advance(0.1);
        Assert.Equal(0, hand.Cards.First(static card => card.IsSelected).Node.Rotation); // the card does not shake: the refusal belongs to the previous match
        Host.Click("pass");
        Assert.Equal(1, sentPasses);
    }

    [Fact]
    public void The_player_cannot_pass_until_the_server_has_refused_the_played_cards()
    {
        int sentPasses = 0;
        client.Server.OnPlayerCommand("FIRE_CARD", static (_, _) => { });
        client.Server.OnPlayerCommand("PASS_TURN", (_, _) => sentPasses++);
        script.EnterState("turn");
        ClickCards(15);
        Host.Click("fire");
        Host.Advance(1);
        Host.Click("pass");
        Host.Advance(1);
        // The pass was clicked a full second after the play, so the block depends on the missing
        // answer and not on a short delay.
        Assert.Equal(0, sentPasses);

        client.Connection!.Session!.Refuse("FIRE_CARD", "Bài của bạn chưa chặn được bài trên bàn.");
        Host.Advance(0.5);
        Host.Click("pass");
        Host.Advance(0.1);
        Assert.Equal(1, sentPasses);
    }

    [Fact]
    public void The_Enter_key_selects_the_focused_card_and_presses_the_focused_button()
    {
        script.EnterState("turn");
        Host.PressKey(Key.Tab);
        Host.PressKey(Key.Enter);
        // One card is selected and nothing is sent, so the first Enter went to the card and not to
        // a button.
        Assert.Equal((1, 0), (hand.SelectedCodes.Count, sentCards.Count));
        Button playButton = Host.Find("fire").Get<Button>();
        // The limit ends the search if the button does not get the focus; the check below then
        // fails, because no cards are sent.
        for (int i = 0; i < 30 && !playButton.IsFocused; i++)
        {
            Host.PressKey(Key.Tab);
        }

        Host.PressKey(Key.Enter);
        Assert.Equal((0, 1), (client.Panels.ShownTexts.Count, sentCards.Count));
    }

    [Fact]
    public void The_play_button_sends_the_selected_cards_only_once()
    {
        script.EnterState("turn");
        // Without a selection the play button looks disabled but still takes the click, so that it
        // can show the hint. The unselect button takes no input at all.
        Assert.Equal((ControlState.Disabled, false), (Host.Find("fire").Get<Button>().State, Host.Find("unselect").Get<Button>().AcceptsInput));
        Host.Click("fire");
        Assert.Equal(["Bạn chưa chọn bài"], client.Panels.ShownTexts);

        ClickCards(15);
        Host.Click("unselect");
        Assert.Empty(hand.SelectedCodes);
        ClickCards(15);
        Vector2 buttonCentre = TestHost.GetCentre(Host.Find("fire"));
        // Both clicks are made before the next frame and before the test lets time pass for the
        // reply, so the first click itself has to stop the second.
        for (int i = 0; i < 2; i++)
        {
            Host.Engine.Input.Press(buttonCentre);
            Host.Engine.Input.Release(buttonCentre);
        }

        Host.RunFrame();
        Assert.Single(sentCards);
        Host.Advance(0.1);
        Assert.True(Host.Find("fire").Get<Button>().AcceptsInput); // the button works again after the reply
    }

    /// <summary>
    /// A drop swaps two places and leaves the cards between them alone: 2 and 41 trade the first
    /// and fourth place, while 15 and 28 stay. The selection belongs to the card and moves with it.
    /// </summary>
    [Fact]
    public void Dragging_a_card_onto_another_card_swaps_the_two_cards()
    {
        ClickCards(2);
        Host.Drag(GetPointOnCard(2), GetPointOnCard(41), 8);
        Assert.Equal([41, 15, 28, 2, 3, 16, 29], Codes);
        Assert.Equal([2], hand.SelectedCodes);

        Host.Drag(GetPointOnCard(15), new(853, 700), 8); // dropped outside the hand, the card returns
        Host.Drag(GetPointOnCard(3), GetPointOnCard(3) + new Vector2(14, 8), 8); // dropped over its own gap, the card returns as well
        Host.Advance(0.5);
        Assert.Equal([41, 15, 28, 2, 3, 16, 29], Codes);
        // Compares the order on the screen with the order in the list, once the cards have had
        // time to return.
        Assert.Equal(Codes, hand.Cards.OrderBy(card => card.Node.X).Select(card => card.Code));
    }

    /// <summary>
    /// The last frame saw the pointer over 15; the move to 41 and the release follow without a
    /// frame between them. The swap must use the release position: with the older one the hand
    /// would begin with 15, 2.
    /// </summary>
    [Fact]
    public void A_card_moved_and_released_within_one_frame_swaps_with_the_card_under_the_pointer()
    {
        Vector2 target = GetPointOnCard(41);
        Host.Drag(GetPointOnCard(2), GetPointOnCard(15), release: false);
        Host.Engine.Input.Move(target);
        Host.Engine.Input.Release(target);
        Host.RunFrame();
        Assert.Equal([41, 15, 28, 2, 3, 16, 29], Codes);
    }

    /// <summary>
    /// The same small movement is made twice, with 3 and then 30 as its duration. The first counts
    /// as a click and selects 28. The second is a drag and leaves the selection alone, where
    /// another click would have deselected 28.
    /// </summary>
    [Fact]
    public void A_very_short_drag_selects_the_card_instead_of_moving_it()
    {
        Host.Drag(GetPointOnCard(28), GetPointOnCard(28) + new Vector2(12, 5), 3);
        Host.Advance(0.05);
        ClickCards(41);
        Assert.Equal([28, 41], hand.SelectedCodes);
        Host.Drag(GetPointOnCard(28), GetPointOnCard(28) + new Vector2(12, 5), 30); // held long enough for a drag, but dropped over its own gap
        Assert.Equal([28, 41], hand.SelectedCodes);
    }

    [Fact]
    public void A_drag_ends_when_the_dragged_card_has_been_played()
    {
        Host.Drag(GetPointOnCard(15), GetPointOnCard(3), 8, release: false);
        script.PlayCards(1, 15, 41);
        Host.Advance(0.5);
        // The swap with 3 has taken place although the pointer is still down, giving 2, 3, 28, 41,
        // 15, 16, 29. Without 15 and 41 this list remains.
        Assert.Equal([2, 3, 28, 16, 29], Codes);
        Assert.Equal(2, Host.Find("plays").Get<PlayArea>().CardCount);

        // This release belongs to a card that has left the hand. The next click must select as
        // usual, which shows that no drag is left over.
        Host.Engine.Input.Release(new(853, 400));
        Host.Advance(0.1);
        ClickCards(28);
        Assert.Equal([28], hand.SelectedCodes);
    }

    [Fact]
    public void Played_and_revealed_cards_leave_the_hand_before_the_next_deal()
    {
        Host.Drag(GetPointOnCard(2), GetPointOnCard(15), 8);
        script.PlayCards(1, 2);
        script.PlayCards(1, 41, 51); // 51 is not in the hand
        script.ShowCards(1, 28);
        Host.Advance(1);
        Assert.Equal([15, 3, 16, 29], Codes);
        Assert.False(hand.IsDragging);

        Host.Drag(GetPointOnCard(15), GetPointOnCard(3), 8);
        // This 16 is played just before a deal that contains a 16 again. The old play must be
        // finished or dropped before the new cards arrive, or it would take the new 16 away.
        script.PlayCards(1, 16);
        script.StartMatch(new ScriptedCardGroup(1, 1, 16, 17));
        Host.Advance(1);
        Assert.Equal([16, 17], Codes);
    }

    /// <summary>
    /// The later events keep their order behind the waiting play of 2. The clear must remove 2 and
    /// 51 but not 41 and 50; if it overtook the queue, the old cards would stay on the table.
    /// </summary>
    [Fact]
    public void Cards_played_later_wait_until_the_players_own_cards_are_shown()
    {
        Host.Drag(GetPointOnCard(2), GetPointOnCard(15), 8);
        script.PlayCards(1, 2); // waits until the two cards have swapped places
        script.PlayCards(0, 51);
        script.SendEvent("CLEAR_CARDS");
        script.PlayCards(1, 41);
        script.PlayCards(0, 50);
        Host.Advance(2);
        Node[] cardsOnTable = [.. Host.Find("plays").Children];
        Assert.Equal([41, 50], cardsOnTable.Select(card => card.Get<CardView>().Code));
    }

    [Fact]
    public void Cards_can_be_added_and_reordered_in_a_custom_hand_layout()
    {
        int changeCount = 0;
        hand.Changed = () => changeCount++;
        hand.Layout = (index, _) => CardPosition.At(551 + index % 3 * 117, 536 + index / 3 * 108, 137); // rows of three
        hand.CanSelect = false;
        // Counting starts after the setup, so calls caused by the new layout do not matter.
        changeCount = 0;
        Host.Advance(0.5);
        // The columns are at x = 551, 668 and 785, so the limit of 640 picks the places 0, 3 and
        // 6.
        Assert.Equal([2, 41, 29], hand.Cards.Where(card => card.Node.X < 640).Select(card => card.Code));
        ClickCards(15);
        Assert.Empty(hand.SelectedCodes);
        Host.Drag(GetPointOnCard(2), GetPointOnCard(29), 8); // from the first row to the last
        Host.Advance(0.5);
        Assert.Equal([29, 15, 28, 41, 3, 16, 2], Codes);

        hand.Add(51, CardPosition.At(0, 0, 80), index: 1, turnsFaceUp: true);
        // After Add the order is 29, 51, 15, 28, 41, 3, 16, 2. SetOrder moves the listed cards to
        // the front and keeps the others in their old order behind them.
        hand.SetOrder([2, 3, 15]);
        Host.Advance(0.5);
        Assert.Equal([2, 3, 15, 29, 51, 28, 41, 16], Codes);
        Assert.Equal(Codes, hand.Node.Children.Select(card => card.Get<CardView>().Code)); // later cards lie in front
        // One call each for the drag, Add and SetOrder; the click on 15 changed nothing.
        Assert.Equal(3, changeCount);
        hand.CanRearrange = false;
        Host.Drag(GetPointOnCard(2), GetPointOnCard(3), 8);
        Assert.Equal(2, Codes[0]);
    }
}
