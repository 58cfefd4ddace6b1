using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>The buttons that repeat, double, remove or confirm bets.</summary>
internal sealed class BetButtons
{
    private readonly Button repeatLastBet, doubleLastBet, removeChips, confirm;

    /// <param name="onClicked">Called with the name of a button that the player has clicked.</param>
    public BetButtons(Action<string> onClicked)
    {
        Node = Ui.Group("actions", FillParent,
            MakeButton("rebet", 726, 535, "Đặt lại").AssignTo(out repeatLastBet),
            MakeButton("doublerebet", 936, 535, "Gấp đôi").AssignTo(out doubleLastBet),
            MakeButton("delete", 726, 593, "Xóa").AssignTo(out removeChips),
            MakeButton("accept", 936, 593, "Xác nhận", ButtonColour.Gold).AssignTo(out confirm));

        Node MakeButton(string name, float x, float y, string text, ButtonColour colour = ButtonColour.Blue) =>
            Ui.Button(name, InParent(x, y, 194, 48), text, colour, () => onClicked(name));
    }

    public Node Node { get; }

    /// <summary>Greys out the buttons that would have no effect now, such as the one that confirms bets when there are no new chips.</summary>
    public void Update(FeastBets bets, bool isBettingOpen)
    {
        Show(repeatLastBet, bets.CanRepeatLastBet);
        Show(doubleLastBet, bets.CanDoubleLastBet);
        Show(removeChips, bets.HasUnsentBets);
        Show(confirm, bets.HasUnsentBets);

        // A new round has no pending bet, even if the reply to an earlier bet is still missing.
        confirm.Waiting = bets.HasPendingBets;

        void Show(Button button, bool hasEffect)
        {
            button.Usable = isBettingOpen;
            button.LooksDisabled = !hasEffect;
        }
    }
}
