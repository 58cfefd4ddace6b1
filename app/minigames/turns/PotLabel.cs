using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>The jackpot of a game at the present bet: it runs with the news and jumps when the bet changes.</summary>
public sealed class PotLabel : Component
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

    /// <summary>Runs up from nothing whenever it comes into sight.</summary>
    public bool CountsUpWhenShown { get; init; }

    /// <summary>A capsule with the word and the sum.</summary>
    /// <param name="box">Where it stands.</param>
    /// <param name="textSize">Of the number.</param>
    /// <param name="pot">Wants to know the bet.</param>
    /// <param name="hideBackground">The capsule is in the picture behind it.</param>
    /// <param name="countsUpWhenShown">See <see cref="CountsUpWhenShown"/>.</param>
    public static Node Make(Box box, string game, float textSize, out PotLabel pot, bool hideBackground = false, bool countsUpWhenShown = false) => new("pot", box,
        new DrawingView(hideBackground ? null : new Surface(Palette.JackpotBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 2.5f }),
        new Node("content", FillParent, new StackLayout { Gap = 10, Align = 0.5f },
            new Node("word", InParent(0, 0, 0, 0), new Label("HŨ", new(Math.Max(18, textSize * 0.62f), FontWeight.ExtraBold, Palette.Gold2)) { AutoSize = true }),
            new Node("amount", InParent(0, 0, 0, 0), new Label("", new(textSize, FontWeight.ExtraBold, Palette.GoldText)) { AutoSize = true, MaxWidth = box.Width - 110 }, new CountUp { Seconds = AnimationSeconds.JackpotCountUp })),
        pot = new() { Game = game, CountsUpWhenShown = countsUpWhenShown });

    protected override void OnEnable()
    {
        jackpots = Host.Get<Jackpots>();
        amount = Node.Get<CountUp>("amount");
        jackpots.Changed.Listen(UntilDisabled, _ => Show(immediately: false));
        Show(immediately: true);
        if (CountsUpWhenShown && jackpots.Find(Game, Bet) != null)
        {
            amount.Show(0, immediately: true);
            UntilDisabled.After(0, () => Show(immediately: false)); // by then the number is on, too
        }
    }

    private void Show(bool immediately)
    {
        if (jackpots.Find(Game, Bet) is { } pot)
        {
            amount.Show(pot, immediately);
        }
        else if (immediately)
        {
            amount.Show(0, immediately: true); // from there the next one runs up
            amount.Node.SetText(""); // better none than that of another bet
        }
    }
}
