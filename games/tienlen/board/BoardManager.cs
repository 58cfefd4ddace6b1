using Korval.CardTable;

namespace Korval.Games.TienLen.Board;

/// <summary>The second Tiến Lên board: the same game, with a button that sorts the hand and an owner who may send players away.</summary>
public sealed class BoardManager : TLMNControler
{
    private OwnHand hand = null!;
    private CardPlaces row = null!;
    private bool sortPending;

    protected override string OtherCardMode => MySlot == OwnerSlot && !Seating.Watching ? "kick" : "";

    protected override string WinSound => "win";

    protected override void OnCreated()
    {
        base.OnCreated();
        hand = Node.Get<OwnHand>("hand");
        row = hand.Places;
    }

    protected override void OnStart()
    {
        changeClientMode(Session.requestedClientMode);
        base.OnStart();
    }

    // What the server shows of a table may depend on it.
    private void changeClientMode(int mode)
    {
        if (mode != Session.clientMode)
        {
            this.Send(new OutgoingRequest("SET_CLIENT_MODE").WriteByte(mode), _ =>
            {
                Session.clientMode = mode;
                requestTableData();
            });
        }
    }

    protected override void ListenToGame()
    {
        base.ListenToGame();
        this.Listen("SET_CARDS", onSetCards);
        hand.Changed += ShowActs;
        Press("sort", sortCard);
    }

    private void sortCard()
    {
        sortPending = true;
        Act(new("SORT_CARD"), () => sortPending = false, Node.Get<Button>("sort"));
    }

    /// <summary>The hand in the server's order: it closes up at its left end and opens again.</summary>
    private void onSetCards(IncomingMessage message)
    {
        message.ReadShort(); // whose they are and where they lie: only the own hand is ever sorted
        message.ReadByte();
        List<int> codes = message.ReadByteList();
        if (!sortPending)
        {
            return;
        }

        sortPending = false;
        EndActs();
        Queue.Add(() =>
        {
            hand.Unselect();
            hand.Places = (_, count) => row(0, count);
            Queue.Hold(OwnHand.Swap);
        });
        Queue.Add(() =>
        {
            hand.Sort(codes);
            hand.Places = row;
        });
    }

    protected override void ClearMatch()
    {
        base.ClearMatch();
        hand.Places = row;
    }

    protected override string PlaceName(MatchResult result) =>
        result.Slot == WhiteWinner ? specialHandLabel("white_win") : result.Money > 0 ? "Thắng" : result.Money < 0 ? "Thua" : "Hòa";
}
