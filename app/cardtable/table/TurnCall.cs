using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>While something lies over the table, it tells the player in front of all that it is his turn, if he can still play.</summary>
internal sealed class TurnCall(TableController table) : Component
{
    private Tag call = null!;

    public static Node Make(TableController table) => new("turn call", All, new TurnCall(table), Tag.Make("call", 853, 32, 52, 25, 240)) { TakesHits = false };

    protected override void OnCreated()
    {
        call = Node.Get<Tag>("call");
        Node.ShownOver = Host.Get<Layers>()[Layer.Notices];
    }

    protected override void OnUpdate(double seconds)
    {
        bool isCalled = Host.Get<RequestSender>().Socket.IsConnected && table.SeatOnTurn is { } seat && !Host.Panes.IsSeen(seat.Word.IsShown ? seat.Word.Node : seat.Node);
        if (isCalled != call.IsShown)
        {
            if (isCalled)
            {
                call.Show(TableController.OwnTurn, TagColour.Gold);
            }
            else
            {
                call.Hide();
            }
        }
    }
}
