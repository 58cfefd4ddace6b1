using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>The buttons for the player's actions, and the requests that they send.</summary>
internal sealed class ActionButtons(OwnHand hand)
{
    private static readonly Dictionary<string, (string Command, bool UsesSelection)> requestsByAction = new()
    {
        ["take"] = ("TAKE", false), // draws a card
        ["eat"] = ("EAT", false), // takes the last discard
        ["remove"] = ("REMOVE", true), // discards the selected card
        ["drop"] = ("DROP_AVAILABLE_BAND", false), // lays all melds or, if none is left, ends adding cards to other players' melds
        ["drop2"] = ("DROP_BAND", true), // lays the selected cards
        ["send"] = ("SEND_CARD", true), // adds the selected cards to other players' melds
    };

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

    /// <summary>Greys out the buttons for selected cards while no card is selected.</summary>
    public void OnSelectionChanged()
    {
        bool hasNoSelection = hand.SelectedCodes.Count == 0;
        foreach ((string action, Button[] buttons) in buttonsByAction)
        {
            Array.ForEach(buttons, button => button.LooksDisabled = hasNoSelection && requestsByAction[action].UsesSelection);
        }
    }

    /// <summary>Sends an action, unless the selection is wrong or the server has not replied to the same action yet.</summary>
    /// <param name="takesSingleCard">Whether the server expects a single card instead of a list.</param>
    public void Send(string action, ActionSender sender, bool takesSingleCard)
    {
        (string command, bool usesSelection) = requestsByAction[action];
        IReadOnlyList<int> selectedCards = hand.SelectedCodes;
        string? error = selectedCards.Count switch
        {
            0 when usesSelection => "Bạn chưa chọn bài",
            > 1 when action == "remove" => "Bạn không được chọn quá 2 quân bài",
            _ => null,
        };
        if (error != null)
        {
            hand.Host.Get<AppUtil>().ShowMessage(error);
            return;
        }

        OutgoingRequest request = new(command);
        if (usesSelection)
        {
            _ = takesSingleCard ? request.WriteByte(selectedCards[0]) : request.WriteByteList(selectedCards);
        }

        Button[] buttons = buttonsByAction[action];
        if (!buttons[0].Waiting)
        {
            sender.SendAction(request, usesSelection ? hand.ShakeSelected : null, buttons);
        }
    }
}
