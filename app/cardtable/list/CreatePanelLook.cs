/*
 * Builds the node tree of the panel for a new table and hands its controls to a CreatePanel
 * component. Make puts the bet row in a window, adds at most one further row that depends on the
 * game, and wraps the window in a dialog. Choice and Seats return a row and pass its control out,
 * so that Make can give it to the panel; a control the game lacks stays null.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.CardTable.List;

/// <summary>The panel for a new table: the bet, and what else the tables of the game can differ in.</summary>
internal static class CreatePanelLook
{
    /// <summary>
    /// Added to the y of a row's parts: the slider at 118 moves to 268.
    /// </summary>
    private const float SecondRow = 150;

    public static Node Make(CardGameInfo game)
    {
        // Each game has at most one choice besides the bet.
        (float top, float height, float create) = game.HasMaximum ? (251, 458, 352) : game.HasTwoSizes ? (278, 404, 298) : (324f, 312f, 206f);
        // The three layouts share a middle at y 480, as 251 + 458 / 2, and leave 40 below the
        // button, as 458 - 352 - 66. Change top, height and create together.
        Node window = Ui.Window("window", On(493, top, 720, height), "Tạo bàn", close: null,
            Choice("bet", 0, "Mức cược", flipsAfter: 6, out Choice bet));
        Choice? maximum = null;
        Toggle? fourSeats = null;
        if (game.HasMaximum)
        {
            window.Add(Choice("maximum", SecondRow, "Cược tối đa", flipsAfter: 2, out maximum, times: true));
        }
        else if (game.HasTwoSizes)
        {
            window.Add(Seats(out fourSeats));
        }

        window.Add(Ui.Button("create", In(210, create, 300, 66), "Tạo bàn", size: 27, shortcut: Key.Enter).As(out Button button));
        Node dialog = Ui.Dialog("create panel", window, close: true, from: new(0, 1000)).As(out Popup popup);
        popup.SlideSeconds = 0.5;
        return dialog.With(new CreatePanel { Game = game, Popup = popup, Bet = bet, MaximumBet = maximum, FourSeats = fourSeats, Create = button });
    }

    /// <param name="times">The amounts are bets, not Gold.</param>
    private static Node Choice(string name, float down, string title, int flipsAfter, out Choice choice, bool times = false)
    {
        // The Choice component sets the x and the skin's drawing later, but the y counts here: the
        // box ends at 100 and the tail of ValueBubble reaches 17 lower, to 117, just above the
        // slider at 118.
        Node bubble = Ui.Group("bubble", In(0, 52 + down, 180, 48), new Skin().Out(out Skin skin),
            new Node("sum", All, new Row { Gap = 5, Align = 0.5f },
                new Node("coin", In(0, 0, 29, 29), new Picture("effects/coin-1")) { Active = !times },
                new Node("amount", In(0, 0, 0, 0), new Label("", Texts.Money.Sized(23)) { Fit = true, Maximum = 130 }).As(out Label amount)));
        bubble.TakesHits = false;
        Node row = Ui.Group(name, All,
            Ui.Text("title", Left(34, 80 + down).Inside, title, Texts.Label),
            Ui.Slider("slider", In(118, 118 + down, 484, 36), 0, 0, 0, wholeSteps: true).As(out Slider slider),
            Ui.RoundButton("less", InDisc(58, 136 + down, 24), "minus").As(out Button less),
            Ui.RoundButton("more", InDisc(662, 136 + down, 24), "plus").As(out Button more),
            Ui.Text("lowest", Left(118, 174 + down).Inside, "", Texts.Caption).As(out Label lowest),
            Ui.Text("highest", Right(602, 174 + down).Inside, "", Texts.Caption).As(out Label highest),
            bubble);
        choice = new()
        {
            Slider = slider,
            Less = less,
            More = more,
            Lowest = lowest,
            Highest = highest,
            Bubble = bubble,
            BubbleSkin = skin,
            Amount = amount,
            FlipsAfter = flipsAfter,
            Sign = times ? "× " : "",
        };
        return row.With(choice);
    }

    private static Node Seats(out Toggle fourSeats)
    {
        // The switch is 44 high and starts at 14 in a row of 72, so 14 remains below it too; 24
        // remains at its right, like the text's 24 at the left.
        Node row = Ui.Surface("seats", In(34, 206, 652, 72), new Surface("#0FFFFFFF", 14),
            Ui.Text("text", Left(24, 32).Inside, "Bàn 4 người", Texts.Name),
            Ui.Text("off", Left(24, 58).Inside, "Tắt để tạo bàn 2 người", Texts.Label),
            Ui.Switch("switch", In(544, 14, 84, 44), on: true).As(out Toggle toggle));
        fourSeats = toggle;
        return row.With(new Touch { Clicked = toggle.Click }); // the whole row switches
    }
}
