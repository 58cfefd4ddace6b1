using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>The buttons that repeat, double, remove or confirm bets.</summary>
internal sealed class BetButtons
{
    /// <summary>The actions of the buttons. These are also the names of their nodes.</summary>
    public const string Repeat = "rebet", Double = "doublerebet", Remove = "delete", Confirm = "accept";

    private readonly Button repeatLastBet, doubleLastBet, removeChips, confirm;

    /// <param name="onClicked">Called with the action of the button that the player has clicked.</param>
    public BetButtons(Action<string> onClicked)
    {
        Node = Ui.Group("actions", FillParent,
            MakeButton(Repeat, 726, 535, "Đặt lại").AssignTo(out repeatLastBet),
            MakeButton(Double, 936, 535, "Đặt lại × 2").AssignTo(out doubleLastBet),
            MakeButton(Remove, 726, 593, "Xóa").AssignTo(out removeChips),
            MakeButton(Confirm, 936, 593, "Xác nhận", ButtonColour.Gold).AssignTo(out confirm));

        Node MakeButton(string action, float x, float y, string text, ButtonColour colour = ButtonColour.Blue) =>
            Ui.Button(action, InParent(x, y, 194, 48), text, colour, () => onClicked(action));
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
