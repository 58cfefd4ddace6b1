using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.TienLen.Board;

internal static class BoardLook
{
    public static Node Make()
    {
        BoardManager table = new();
        OwnHand hand = new() { Inserts = true };
        return TienLenLook.Make(table, new ThrownPlays(), hand,
            Ui.Button("sort", On(1528, 804, 164, 66), "Xếp bài", ButtonColour.Blue, table.sortCard, size: 27).With(new ShownIn { When = () => hand.Cards.Count > 1 }).Hidden().As(out table.sort))
            .With(InvitePanel.Make(out Popup invites), Ui.RoundButton("invite", OnDisc(1442, 46, 30), "user", clicked: invites.Open));
    }
}
