using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.CaoThap;

/// <summary>The buttons with which the player plays a round, and the prizes that the player can win.</summary>
internal sealed class RoundControls
{
    // Indexed by guess.
    private readonly Button[] guessButtons = new Button[2];
    private readonly Label[] guessPrizeLabels = new Label[2];
    private readonly CountUp prize;
    private readonly Button startButton, collectButton;

    public RoundControls(Action<Choice> choose, Action collectPrize)
    {
        GuessButtons =
        [
            MakeGuessButton(Choice.Higher, "higher", "Cao hơn", 140, "#5E0A1C", choose),
            MakeGuessButton(Choice.Lower, "lower", "Thấp hơn", 620, "#141F66", choose),
        ];
        PrizeAndButtons =
        [
            Ui.SunkenArea("prize", InParent(296, 495, 182, 66), 16, 0.62f,
                Ui.Text("caption", TextPosition.Centre(91, 22).InParent, "Tiền thưởng", new(16, FontWeight.SemiBold, Palette.SoftBlue))
                    .With(new HiddenInSmallWindow()),
                Ui.Text("gold", TextPosition.Centre(91, 56, 160).InParent, "0", new(24, FontWeight.ExtraBold, Palette.GoldText))
                    .With(new CountUp { Seconds = 1.5, ZoomFactor = 1.5f, FormatAmount = CaoThapControl.Money })
                    .With(new RaisedInSmallWindow { Distance = 12 })
                    .AssignTo(out prize)),
            Ui.Button("start", InParent(494, 497, 232, 62), "Bắt đầu", clicked: () => choose(Choice.NewRound)).AssignTo(out startButton),
            Ui.Button("collect", InParent(494, 497, 232, 62), "Nhận thưởng", clicked: collectPrize).Hidden().AssignTo(out collectButton),
        ];
    }

    /// <summary>The two guess buttons at the sides of the current card.</summary>
    public Node[] GuessButtons { get; }

    /// <summary>The prize of the round, and the buttons that start the round and collect the prize.</summary>
    public Node[] PrizeAndButtons { get; }

    public Button CollectButton => collectButton;

    public static string GetArrowPicture(Choice guess) => guess == Choice.Higher ? "high-low/arrow-up" : "high-low/arrow-down";

    private Node MakeGuessButton(Choice guess, string name, string title, float x, string outlineColour, Action<Choice> choose)
    {
        TextStyle titleStyle = new TextStyle(22, FontWeight.ExtraBold, SKColors.White).WithOutline(5, outlineColour);
        TextStyle prizeStyle = new(24, FontWeight.ExtraBold, SKColors.White);
        return Ui.Group(name, FillParent,
            Ui.Text("title", TextPosition.Centre(x, 139).InParent, title, titleStyle),
            new Node("arrow", AroundPointInParent(x, 218, 70),
                new Picture(GetArrowPicture(guess)),
                new ArrowButtonLook(GetArrowPicture(guess)),
                new Button { Clicked = () => choose(guess) },
                new FocusRingOverlay(70)).AssignTo(out guessButtons[(int)guess]),
            new Node("pays", InParent(x - 84, 304, 168, 46), new StackLayout { Gap = 8, Align = 0.5f },
                Ui.Coin(InParent(0, 0, 26, 26)),
                new Node("gold", InParent(0, 0, 0, 0), new Label("0", prizeStyle) { AutoSize = true, MaxWidth = 112 })
                    .AssignTo(out guessPrizeLabels[(int)guess])));
    }

    // ---- state

    /// <param name="round">The running round; null if there is none.</param>
    /// <param name="isBusy">Whether a request is pending or its result is being shown.</param>
    /// <param name="canStart">Whether the player has selected a bet.</param>
    public void Update(Round? round, bool isBusy, bool canStart)
    {
        bool hasCards = round is { DealtCards.Count: > 0 };
        startButton.Node.Active = !hasCards;
        startButton.Waiting = isBusy;
        startButton.Usable = canStart;
        collectButton.Node.Active = hasCards;
        collectButton.Usable = !isBusy;
        collectButton.LooksDisabled = round is not { IsPrizeWorthCollecting: true }; // a click then shows a hint or pays back the bet
        foreach (Choice guess in (Choice[])[Choice.Higher, Choice.Lower])
        {
            Button button = guessButtons[(int)guess];
            button.Waiting &= isBusy;
            button.Usable = button.Waiting || !isBusy && round?.CanGuess(guess) == true;
        }
    }

    /// <summary>Shows which guess is pending. Its arrow stays pressed until the game is no longer busy.</summary>
    public void ShowPendingGuess(Choice guess)
    {
        Button button = guessButtons[(int)guess];
        button.Waiting = true;
        button.Usable = true;
    }

    /// <param name="countsUp">Whether the prize of the round counts up from 0.</param>
    public void ShowPrizes(GuessPrizes prizes, bool countsUp = false)
    {
        guessPrizeLabels[(int)Choice.Higher].Text = CaoThapControl.Money(prizes.PrizeIfHigher);
        guessPrizeLabels[(int)Choice.Lower].Text = CaoThapControl.Money(prizes.PrizeIfLower);
        prize.Show(countsUp ? 0 : prizes.Current, immediately: true);
        prize.Show(prizes.Current, immediately: !countsUp);
    }

    public void ClearPrizes()
    {
        Array.ForEach(guessPrizeLabels, static label => label.Text = "");
        prize.Clear();
    }

    /// <summary>Ignores presses that were made before the player could see the new card.</summary>
    public void BlockGuesses() => Array.ForEach(guessButtons, static button => button.Host.Input.BlockPresses(button.Node));

    /// <summary>Ignores the second half of a double click on the collect button, which would pay for a new round.</summary>
    public void BlockStart() => startButton.Host.Input.BlockPresses(startButton.Node, seconds: 0.5);

    /// <summary>One picture for each state of an arrow button.</summary>
    private sealed class ArrowButtonLook(string arrowPicture) : ControlLook
    {
        protected override void OnStateChanged(ControlState state, bool immediately) => Node.Get<Picture>().Name = arrowPicture + state switch
        {
            ControlState.Pressed or ControlState.Waiting => "-pressed",
            ControlState.Disabled => "-off",
            _ => "",
        };
    }
}
