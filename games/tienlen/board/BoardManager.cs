using Korval.CardTable;

namespace Korval.Games.TienLen.Board;

/// <summary>The second Tiến Lên board: the same game, with a button that sorts the hand and an owner who may send players away.</summary>
internal sealed class BoardManager() : TLMNControler(new(TienLenGame.Info) { WinSound = "win", KeepsResults = true })
{
    internal Button sort = null!;
    private CardLayout row = null!;
    private bool sortPending;

    protected override string OtherPlayerCardMode => MySlot == OwnerSlot && !Seating.IsWatching ? "kick" : "";

    protected override bool AlwaysHasBoard => true;

    protected override bool ShouldShowSpecialHand(string key, int kind) => kind != -1 && !(kind == -2 && key is "bet" or "");

    protected override void OnCreated()
    {
        base.OnCreated();
        row = hand.Layout;
    }

    protected override void OnStart()
    {
        if (Table.ClientMode != 0) // what the server shows of a table may depend on it
        {
            this.Send(new OutgoingRequest("SET_CLIENT_MODE").WriteByte(Table.ClientMode), _ => requestTableData());
        }

        base.OnStart();
    }

    protected override void ListenToGameEvents()
    {
        base.ListenToGameEvents();
        this.Listen("SET_CARDS", onSetCards);
        hand.Changed += ShowActions;
    }

    internal void sortCard()
    {
        sortPending = true;
        SendAction(new("SORT_CARD"), () => sortPending = false, sort);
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
        ReleaseButtons();
        Queue.Add(() =>
        {
            hand.ClearSelection();
            hand.Layout = (_, count) => row(0, count);
            Queue.Delay(OwnHand.RearrangeSeconds);
        });
        Queue.Add(() =>
        {
            hand.SetOrder(codes);
            hand.SpreadOut(row);
        });
    }

    protected override void ClearMatch()
    {
        base.ClearMatch();
        sortPending = false;
        hand.Layout = row;
    }

    // Coins rain down, or burst if he has won with the hand that he was dealt.
    protected override void ShowOwnWin()
    {
        (string kind, int count) = HasWhiteWin(MySlot) ? ("fireWorks", 10) : ("volcano", 20);
        Host.Get<ICoins>().flyCoins(kind, count, new(853, 500), default);
    }

    protected override string GetRankName(MatchResult result) =>
        HasWhiteWin(result.Slot) ? specialHandLabel("white_win") : result.Money > 0 ? "Thắng" : result.Money < 0 ? "Thua" : "Hòa";
}
