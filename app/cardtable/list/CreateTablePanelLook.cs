/*
 * Lays out the panel for a new table and ties its controls to the CreateTablePanel that reads
 * them. MakeNode picks the window's measures by the kind of game, then adds the bet row, at most
 * one extra row or warning, the button and the dialog. MakeAmountSelector and MakeSeatCountSwitch
 * return a row and pass out its control, which goes into the panel. The sliders have no range yet;
 * CreateTablePanel.showCreateTablePanels supplies the amounts before it opens the popup.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.CardTable.List;

/// <summary>Builds the panel for a new table, with the bet and the options of the game.</summary>
internal static class CreateTablePanelLook
{
    /// <summary>
    /// Shifts a whole amount row down: its buttons, centred at 136, move to 286 for the second row.
    /// </summary>
    private const float SecondRowOffset = 150;

    public static Node MakeNode(CardGameInfo game)
    {
        // Each game has at most one option or warning in addition to the bet.
        (float top, float height, float createButtonTop) = game switch
        {
            { HasRaiseLimit: true } => (251f, 458f, 352f),
            { HasTwoSeatTables: true } => (278f, 404f, 298f),
            { IsOwnerBanker: true } => (302f, 356f, 250f),
            _ => (324f, 312f, 206f),
        };
        // The four layouts are centred on y 480, for instance 302 + 356 / 2, and end 40 below the
        // button, for instance 356 - 250 - 66. A new layout has to keep its three numbers in step.
        Node window = Ui.Window("window", OnCanvas(493, top, 720, height), "Tạo bàn", onClose: null,
            MakeAmountSelector("bet", 0, "Mức cược", lastIndexWithBubbleAtRight: 6, out AmountSelector bet));
        AmountSelector? maxRaise = null;
        Toggle? fourSeats = null;
        // Tests the game's properties in the same order as the switch above. In another order, a
        // game with two of them could get the seat row, which ends at 278, in a layout whose
        // button starts at 250.
        if (game.HasRaiseLimit)
        {
            // Index 2 is 100, the third of the six amounts in CreateTablePanel, so the bubble
            // changes sides halfway.
            window.Add(MakeAmountSelector(
                "maximum", SecondRowOffset, "Cược tối đa", lastIndexWithBubbleAtRight: 2, out maxRaise, isMultiplier: true));
        }
        else if (game.HasTwoSeatTables)
        {
            window.Add(MakeSeatCountSwitch(out fourSeats));
        }
        else if (game.IsOwnerBanker)
        {
            const string Warning = "Bạn sẽ làm cái: nếu thua, có thể phải đền đến hết Gold.";
            window.Add(Ui.Text("warning", Centre(360, 222, 652).InParent, Warning, TextStyles.Secondary));
        }

        window.Add(Ui.Button("create", InParent(210, createButtonTop, 300, 66), "Tạo bàn", fontSize: 27, shortcut: Key.Enter)
            .AssignTo(out Button button));
        Node dialog = Ui.Dialog("create panel", window, hasCloseButton: true, slideOffset: new(0, 1000)).AssignTo(out Popup popup);
        popup.SlideSeconds = 0.5;
        // A null selector or switch is a valid state: SelectedMaxRaiseInBets then falls back to
        // the lowest choice, 10, and SeatCount to Game.Seats.
        return dialog.With(new CreateTablePanel
        {
            Game = game,
            Popup = popup,
            Bet = bet,
            MaxRaiseSelector = maxRaise,
            FourSeatsToggle = fourSeats,
            CreateButton = button,
        });
    }

    /// <param name="isMultiplier">True if the amounts are multiples of the bet, false if they are Gold.</param>
    private static Node MakeAmountSelector(string name, float offsetY, string title, int lastIndexWithBubbleAtRight,
        out AmountSelector selector, bool isMultiplier = false)
    {
        // A coin of 29, a gap of 5 and an amount of at most 130 make 164, which fits the width of
        // 180.
        Node bubble = Ui.Group("bubble", InParent(0, 52 + offsetY, 180, 48), new DrawingView().AssignTo(out DrawingView background),
            new Node("sum", FillParent, new StackLayout { Gap = 5, Align = 0.5f },
                new Node("coin", InParent(0, 0, 29, 29), new Picture("effects/coin-1")) { Active = !isMultiplier },
                new Node("amount", InParent(0, 0, 0, 0), new Label("", TextStyles.Money.WithSize(23)) { AutoSize = true, MaxWidth = 130 })
                    .AssignTo(out Label amount)));
        // The bubble hangs over the row and is no control, so it must not take clicks from what
        // lies beneath.
        bubble.AcceptsPointer = false;
        Node row = Ui.Group(name, FillParent,
            Ui.Text("title", Left(34, 80 + offsetY).InParent, title, TextStyles.Label),
            Ui.Slider("slider", InParent(118, 118 + offsetY, 484, 36), 0, 0, 0, wholeNumbersOnly: true).AssignTo(out Slider slider),
            Ui.RoundButton("less", AroundPointInParent(58, 136 + offsetY, 24), "minus").AssignTo(out Button decreaseButton),
            Ui.RoundButton("more", AroundPointInParent(662, 136 + offsetY, 24), "plus").AssignTo(out Button increaseButton),
            Ui.Text("lowest", Left(118, 174 + offsetY).InParent, "", TextStyles.Caption).AssignTo(out Label minLabel),
            Ui.Text("highest", Right(602, 174 + offsetY).InParent, "", TextStyles.Caption).AssignTo(out Label maxLabel),
            bubble);
        selector = new()
        {
            Slider = slider,
            DecreaseButton = decreaseButton,
            IncreaseButton = increaseButton,
            MinLabel = minLabel,
            MaxLabel = maxLabel,
            Bubble = bubble,
            BubbleView = background,
            AmountLabel = amount,
            LastIndexWithBubbleAtRight = lastIndexWithBubbleAtRight,
            AmountPrefix = isMultiplier ? "× " : "",
        };
        return row.With(selector);
    }

    private static Node MakeSeatCountSwitch(out Toggle fourSeats)
    {
        Node row = Ui.Surface("seats", InParent(34, 206, 652, 72), new Surface("#0FFFFFFF", 14),
            Ui.Text("text", Left(24, 32).InParent, "Bàn 4 người", TextStyles.Name),
            Ui.Text("off", Left(24, 58).InParent, "Tắt để tạo bàn 2 người", TextStyles.Label),
            Ui.Switch("switch", InParent(544, 14, 84, 44), isOn: true).AssignTo(out Toggle toggle));
        fourSeats = toggle;
        return row.With(new PointerListener { Clicked = toggle.Click }); // a click anywhere in the row changes the switch
    }
}
