using Korval.CardTable;

namespace Korval.Games.TienLen.Board;

/// <summary>
/// The second design of the Tiến Lên table: players can sort their hand, and the owner of the table can remove other players.
/// </summary>
internal sealed class BoardManager()
    : TLMNControler(new(TienLenGame.Info) { WinSound = "win", KeepsResultsVisible = true, CanOwnerRemovePlayers = true })
{
    internal Button sortButton = null!;
    private CardLayout defaultLayout = null!;
    private bool sortPending;

    protected override bool DoSpectatorsReceiveCards => true;

    protected override bool ShouldShowSpecialHand(string handKey, int eventKind) =>
        eventKind != -1 && !(eventKind == -2 && handKey is "bet" or "");

    protected override void OnCreated()
    {
        base.OnCreated();
        defaultLayout = hand.Layout;
    }

    protected override void OnStart()
    {
        if (Table.ClientMode != 0) // the table data can depend on the client mode, so they are requested again after the mode has been set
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
        Actions.SendAction(new("SORT_CARD"), () => sortPending = false, sortButton);
    }

    /// <summary>Puts the hand in the order that the server sends: the cards slide together at the left end and spread out again.</summary>
    private void onSetCards(IncomingMessage message)
    {
        message.ReadShort(); // slot and position are not needed: only the player's own hand is ever sorted
        message.ReadByte();
        List<int> codes = message.ReadByteList();
        if (!sortPending)
        {
            return;
        }

        sortPending = false;
        Actions.EnableButtons();
        Queue.Add(() =>
        {
            hand.ClearSelection();
            hand.Layout = (_, count) => defaultLayout(0, count);
            Queue.Delay(OwnHand.RearrangeSeconds);
        });
        Queue.Add(() =>
        {
            hand.SetOrder(codes);
            hand.SpreadOut(defaultLayout);
        });
    }

    protected override void ClearMatch()
    {
        base.ClearMatch();
        sortPending = false;
        hand.Layout = defaultLayout;
    }

    // Shows a volcano of coins, or fireworks if the player's hand won as soon as it was dealt.
    protected override void ShowOwnWin()
    {
        (string coinEffect, int coinCount) = HasWhiteWin(MySlot) ? ("fireWorks", 10) : ("volcano", 20);
        Host.Get<ICoins>().flyCoins(coinEffect, coinCount, new(853, 500), default);
    }

    protected override string GetResultText(MatchResult result)
    {
        if (HasWhiteWin(result.Slot))
        {
            return specialHandLabel("white_win");
        }

        return result.Money switch { > 0 => "Thắng", < 0 => "Thua", _ => "Hòa" };
    }
}
