using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.TienLen.Board;

internal static class BoardLook
{
    public static Node Make()
    {
        OwnHand hand = new() { Inserts = true };
        return TienLenLook.Make(new BoardManager(), new ThrownPlays(), hand,
            Ui.Button("sort", On(290, 578, 190, 66), "Xếp bài", ButtonColour.Blue, size: 27).With(new ShownIn { When = () => hand.Cards.Count > 1 }).Hidden())
            .With(InvitePanel.Make(out Popup invites), Ui.RoundButton("invite", OnDisc(1442, 46, 30), "user", clicked: invites.Open));
    }
}
