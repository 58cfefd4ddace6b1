using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>While something lies over the table, it tells the player in front of all that it is his turn, if he can still play.</summary>
internal sealed class TurnReminder(TableController table) : Component
{
    private TextTag call = null!;

    public static Node Make(TableController table) => new("turn call", FillParent, new TurnReminder(table), TextTag.Make("call", 853, 32, 52, 25, 240)) { AcceptsPointer = false };

    protected override void OnCreated()
    {
        call = Node.Get<TextTag>("call");
        Node.DisplayParent = Host.Get<Layers>()[Layer.Notices];
    }

    protected override void OnUpdate(double seconds)
    {
        bool isCalled = Host.Get<RequestSender>().Socket.IsConnected && table.SeatOnTurn is { } seat && !Host.Panes.IsVisible(seat.StatusTag.IsShown ? seat.StatusTag.Node : seat.Node);
        if (isCalled != call.IsShown)
        {
            if (isCalled)
            {
                call.Show(TableController.OwnTurnText, TagColour.Gold);
            }
            else
            {
                call.Hide();
            }
        }
    }
}
