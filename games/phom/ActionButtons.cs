using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>
/// The buttons for the player's actions: "take" draws a card, "eat" takes the last discard, "remove" discards the selected card, "drop" lays
/// all melds, "drop2" lays the selected cards, and "send" adds the selected cards to the melds of other players.
/// </summary>
internal sealed class ActionButtons(OwnHand hand)
{
    private readonly Dictionary<string, List<Button>> buttonsByAction = [];

    /// <param name="clicked">Called with the action of a clicked button.</param>
    /// <param name="hasLaidAllMelds">Whether the player can only add cards to the melds of others.</param>
    public Node[] MakeNodes(Action<string> clicked, Func<bool> hasLaidAllMelds)
    {
        return
        [
            MakePrimaryButton("eat", "Ăn", "eat", "eat"),
            MakePrimaryButton("take", "Bốc bài", "take", "take"),
            MakeSecondaryButton("take instead", "Bốc bài", "take", "eat"),
            MakePrimaryButton("remove", "Đánh", "remove", "remove"),
            MakePrimaryButton("drop", "Hạ phỏm", "drop", "drop", () => !hasLaidAllMelds()),
            MakeSecondaryButton("drop2", "Hạ bài đã chọn", "drop2", "drop", () => !hasLaidAllMelds()),
            MakeButton("send", 884, "Gửi bài", ButtonColour.Blue, "send", "drop", () => !hasLaidAllMelds()),
            MakePrimaryButton("send now", "Gửi bài", "send", "drop", hasLaidAllMelds),
            MakeSecondaryButton("send no more", "Không gửi nữa", "drop", "drop", hasLaidAllMelds),
        ];

        // An action can have two buttons: a gold one for states in which it is the main choice, and a blue one for the others.
        Node MakePrimaryButton(string name, string text, string action, string state, Func<bool>? isVisible = null) =>
            MakeButton(name, 732, text, ButtonColour.Gold, action, state, isVisible);

        Node MakeSecondaryButton(string name, string text, string action, string state, Func<bool>? isVisible = null) =>
            MakeButton(name, 808, text, ButtonColour.Blue, action, state, isVisible);

        Node MakeButton(
            string name, float top, string text, ButtonColour colour, string action, string state, Func<bool>? isVisible = null)
        {
            Node node = Ui.Button(name, OnCanvas(1406, top, 270, 60), text, colour, () => clicked(action), fontSize: 25)
                .With(new VisibleInStates(state) { Condition = isVisible })
                .Hidden();
            buttonsByAction.TryAdd(action, []);
            buttonsByAction[action].Add(node.Get<Button>());
            return node;
        }
    }

    private static bool NeedsSelection(string action) => action is "remove" or "drop2" or "send";

    /// <summary>Greys out the buttons for selected cards while no card is selected.</summary>
    public void OnSelectionChanged()
    {
        bool hasNoSelection = hand.SelectedCodes.Count == 0;
        foreach (Button button in buttonsByAction.Where(static entry => NeedsSelection(entry.Key)).SelectMany(static entry => entry.Value))
        {
            button.LooksDisabled = hasNoSelection;
        }
    }

    /// <summary>Sends an action, unless the selection is wrong or the server has not replied to the same action yet.</summary>
    /// <param name="takesSingleCard">Whether the server expects a single card instead of a list.</param>
    public void Send(string action, ActionSender sender, bool takesSingleCard)
    {
        IReadOnlyList<int> selectedCards = hand.SelectedCodes;
        if (NeedsSelection(action) && selectedCards.Count == 0)
        {
            hand.Host.Get<AppUtil>().ShowMessage("Bạn chưa chọn bài");
            return;
        }

        if (action == "remove" && selectedCards.Count > 1)
        {
            hand.Host.Get<AppUtil>().ShowMessage("Bạn không được chọn quá 2 quân bài");
            return;
        }

        OutgoingRequest request = new(action switch
        {
            "drop" => "DROP_AVAILABLE_BAND",
            "drop2" => "DROP_BAND",
            "send" => "SEND_CARD",
            _ => action.ToUpperInvariant(),
        });
        if (NeedsSelection(action))
        {
            _ = takesSingleCard ? request.WriteByte(selectedCards[0]) : request.WriteByteList(selectedCards);
        }

        Button[] buttons = [.. buttonsByAction[action]];
        if (!buttons[0].Waiting)
        {
            sender.SendAction(request, NeedsSelection(action) ? hand.ShakeSelected : null, buttons);
        }
    }
}
