using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>
/// Shows a game's jackpot for the selected bet. The label counts up to a new amount, but changes immediately when another bet is
/// selected.
/// </summary>
public sealed class JackpotLabel : Component
{
    private Jackpots jackpots = null!;
    private CountUp amount = null!;

    public required string Game { get; init; }

    public int Bet
    {
        get;
        set
        {
            field = value;
            if (IsActive)
            {
                Show(immediately: true);
            }
        }
    }

    /// <summary>Whether the label counts up from 0 each time it appears.</summary>
    private bool CountsUpWhenShown { get; init; }

    /// <summary>Creates a capsule with the word "HŨ" and the amount.</summary>
    /// <param name="textSize">The font size of the amount.</param>
    /// <param name="jackpotLabel">The new component. Set its <see cref="Bet"/>.</param>
    /// <param name="hideBackground">True if the picture behind the label already contains the capsule.</param>
    /// <param name="countsUpWhenShown">See <see cref="CountsUpWhenShown"/>.</param>
    public static Node MakeNode(
        Box box, string game, float textSize, out JackpotLabel jackpotLabel, bool hideBackground = false, bool countsUpWhenShown = false)
    {
        jackpotLabel = new() { Game = game, CountsUpWhenShown = countsUpWhenShown };
        Surface capsule = new(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 2.5f };
        TextStyle wordStyle = new(Math.Max(18, textSize * 0.62f), FontWeight.ExtraBold, Palette.Gold2);
        TextStyle amountStyle = new(textSize, FontWeight.ExtraBold, Palette.GoldText);
        return new("pot", box,
            new DrawingView(hideBackground ? null : capsule),
            new Node("content", FillParent, new StackLayout { Gap = 10, Align = 0.5f },
                new Node("word", InParent(0, 0, 0, 0), new Label("HŨ", wordStyle) { AutoSize = true }),
                new Node("amount", InParent(0, 0, 0, 0),
                    new Label("", amountStyle) { AutoSize = true, MaxWidth = box.Width - 110 },
                    new CountUp { Seconds = AnimationSeconds.LongCountUp })),
            jackpotLabel);
    }

    protected override void OnEnable()
    {
        jackpots = Host.Get<Jackpots>();
        amount = Node.Get<CountUp>("amount");
        jackpots.Changed.Listen(UntilDisabled, _ => Show(immediately: false));
        Show(immediately: true);
        if (CountsUpWhenShown && jackpots.Find(Game, Bet) != null)
        {
            amount.Show(0, immediately: true);
            UntilDisabled.After(0, () => Show(immediately: false)); // in the next frame, because the label is not enabled yet
        }
    }

    private void Show(bool immediately)
    {
        if (jackpots.Find(Game, Bet) is { } jackpot)
        {
            amount.Show(jackpot, immediately);
        }
        else if (immediately)
        {
            amount.Show(0, immediately: true); // the next amount counts up from 0
            amount.Node.SetText(""); // an empty label is better than the jackpot of another bet
        }
    }
}
