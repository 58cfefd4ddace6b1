using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>
/// The buttons for the player's actions: "take" draws a card, "eat" takes the last discard, "remove" discards the selected card, "drop" lays
/// all melds, "drop2" lays the selected cards, and "send" adds the selected cards to the melds of other players.
/// </summary>
internal sealed class ActionButtons(OwnHand hand)
{
    private readonly Dictionary<string, Button[]> buttonsByAction = [];

    /// <param name="clicked">Called with the action of a clicked button.</param>
    /// <param name="hasLaidAllMelds">Whether the player can only add cards to the melds of others.</param>
    public Node[] MakeNodes(Action<string> clicked, Func<bool> hasLaidAllMelds)
    {
        // An action can have two buttons: a gold one for states in which it is the main choice, and a blue one for the others.
        const float MainTop = 732, SecondTop = 808, ThirdTop = 884;
        return
        [
            MakeButton("eat", MainTop, "Ăn", "eat", "eat"),
            MakeButton("take", MainTop, "Bốc bài", "take", "take"),
            MakeButton("take instead", SecondTop, "Bốc bài", "take", "eat"),
            MakeButton("remove", MainTop, "Đánh", "remove", "remove"),
            MakeButton("drop", MainTop, "Hạ phỏm", "drop", "drop", () => !hasLaidAllMelds()),
            MakeButton("drop2", SecondTop, "Hạ bài đã chọn", "drop2", "drop", () => !hasLaidAllMelds()),
            MakeButton("send", ThirdTop, "Gửi bài", "send", "drop", () => !hasLaidAllMelds()),
            MakeButton("send now", MainTop, "Gửi bài", "send", "drop", hasLaidAllMelds),
            MakeButton("send no more", SecondTop, "Không gửi nữa", "drop", "drop", hasLaidAllMelds),
        ];

        Node MakeButton(string name, float top, string text, string action, string state, Func<bool>? isVisible = null)
        {
            ButtonColour colour = top == MainTop ? ButtonColour.Gold : ButtonColour.Blue;
            Node node = Ui.Button(name, OnCanvas(1406, top, 270, 60), text, colour, () => clicked(action), fontSize: 25)
                .With(new VisibleInStates(state) { Condition = isVisible })
                .Hidden();
            buttonsByAction[action] = [.. buttonsByAction.GetValueOrDefault(action, []), node.Get<Button>()];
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
        string? error = selectedCards.Count switch
        {
            0 when NeedsSelection(action) => "Bạn chưa chọn bài",
            > 1 when action == "remove" => "Bạn không được chọn quá 2 quân bài",
            _ => null,
        };
        if (error != null)
        {
            hand.Host.Get<AppUtil>().ShowMessage(error);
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

        Button[] buttons = buttonsByAction[action];
        if (!buttons[0].Waiting)
        {
            sender.SendAction(request, NeedsSelection(action) ? hand.ShakeSelected : null, buttons);
        }
    }
}
