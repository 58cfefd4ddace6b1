/*
 * Checks on each update whether the local player's turn is hidden from view, and shows or hides
 * one tag to match. MakeNode builds the node with its tag, OnCreated looks the tag up by name, and
 * OnUpdate does the rest.
 */
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>Reminds the player of their turn while a window covers their seat. The reminder is in front of windows and banners.</summary>
internal sealed class TurnReminder(TableController table) : Component
{
    private TextTag tag = null!;

    public static Node MakeNode(TableController table) =>
        new("turn call", FillParent, new TurnReminder(table), TextTag.MakeNode("call", 853, 32, 52, 25, 240)) { AcceptsPointer = false };

    protected override void OnCreated()
    {
        tag = Node.Get<TextTag>("call");
        Node.DisplayParent = Host.Get<Layers>()[Layer.Top];
    }

    protected override void OnUpdate(double seconds)
    {
        // The status tag is tested while it is shown, otherwise the seat itself. A null seat or a
        // lost connection ends the reminder.
        bool isReminderNeeded = Host.Get<RequestSender>().Socket.IsConnected
            && table.OwnSeatDuringTurn is { } seat
            && !Host.Panes.IsVisible(seat.StatusTag.IsShown ? seat.StatusTag.Node : seat.Node);
        if (isReminderNeeded != tag.IsShown)
        {
            if (isReminderNeeded)
            {
                tag.Show(TurnDisplay.OwnTurnText, TagColour.Gold);
            }
            else
            {
                tag.Hide();
            }
        }
    }
}
