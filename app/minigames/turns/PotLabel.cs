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
            if (IsOn)
            {
                Show(atOnce: true);
            }
        }
    }

    /// <summary>Runs up from nothing whenever it comes into sight.</summary>
    public bool RunsIn { get; init; }

    /// <summary>A capsule with the word and the sum.</summary>
    /// <param name="box">Where it stands.</param>
    /// <param name="size">Of the number.</param>
    /// <param name="pot">Wants to know the bet.</param>
    /// <param name="plain">The capsule is in the picture behind it.</param>
    /// <param name="runsIn">See <see cref="RunsIn"/>.</param>
    public static Node Make(Box box, string game, float size, out PotLabel pot, bool plain = false, bool runsIn = false) => new("pot", box,
        new Skin(plain ? null : new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 2.5f }),
        new Node("content", All, new Row { Gap = 10, Align = 0.5f },
            new Node("word", In(0, 0, 0, 0), new Label("HŨ", new(Math.Max(18, size * 0.62f), Weight.ExtraBold, Palette.Gold2)) { Fit = true }),
            new Node("amount", In(0, 0, 0, 0), new Label("", new(size, Weight.ExtraBold, Palette.GoldText)) { Fit = true, Maximum = box.Width - 110 }, new CountUp { Seconds = Motion.JackpotCountUp })),
        pot = new() { Game = game, RunsIn = runsIn });

    protected override void OnEnable()
    {
        jackpots = Host.Get<Jackpots>();
        amount = Node.Get<CountUp>("amount");
        jackpots.Changed.Listen(UntilDisabled, _ => Show(atOnce: false));
        Show(atOnce: true);
        if (RunsIn && jackpots.Find(Game, Bet) != null)
        {
            amount.Show(0, atOnce: true);
            UntilDisabled.After(0, () => Show(atOnce: false)); // by then the number is on, too
        }
    }

    private void Show(bool atOnce)
    {
        if (jackpots.Find(Game, Bet) is { } pot)
        {
            amount.Show(pot, atOnce);
        }
        else if (atOnce)
        {
            amount.Show(0, atOnce: true); // from there the next one runs up
            amount.Node.SetText(""); // better none than that of another bet
        }
    }
}
