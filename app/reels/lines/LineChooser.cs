using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>
/// Lets the player choose the lines on which he bets. Its parts are made here and placed by the game, around this
/// component's node, which it shows and hides.
/// </summary>
/// <param name="stake">Gets the choice.</param>
/// <param name="lines">Their cells, line by line.</param>
public sealed class LineChooser(Stake stake, IReadOnlyList<IReadOnlyList<int>> lines) : Component
{
    private readonly SortedSet<int> chosen = [];
    private Action show = static () => { };
    private Node? total;

    /// <summary>Every press counts at once. Otherwise the choice counts when <see cref="Take"/> is called, or never.</summary>
    public bool AtOnce { get; init; } = true;

    // ---- quick choices, by the numbers that the player sees

    public static bool Even(int number) => number % 2 == 0;
    public static bool Odd(int number) => number % 2 == 1;
    public static bool All(int number) => true;
    public static bool None(int number) => false;

    private static readonly Func<int, bool>[] quick = [Even, Odd, All, None];

    // ---- its parts: each shows the choice in its way

    /// <summary>Even, odd, all, none: lit only while the choice is exactly theirs.</summary>
    public Node Quick(Box box)
    {
        Node node = Ui.Tabs("quick", box, Pick, "Dòng chẵn", "Dòng lẻ", "Tất cả", "Bỏ hết").As(out Tabs tabs);
        show += () => tabs.Chosen = Array.FindIndex(quick, takes => chosen.SetEquals(Those(takes)));
        return node;

        void Pick(int which)
        {
            if (which >= 0 && !chosen.SetEquals(Those(quick[which])))
            {
                Choose(quick[which]);
            }
        }
    }

    public Node[] Tiles(LineTiles look) => [.. Enumerable.Range(0, lines.Count).Select(line => Tile(look, line))];

    private Node Tile(LineTiles look, int line)
    {
        Node tile = Ui.Pressable("line " + (line + 1), look.Place(line), () => Toggle(line), new PressLook { Radius = look.Radius, Light = 0.08f },
            new Skin().Out(out Skin face),
            new Node("board", In(look.Board.X, look.Board.Y, lines[line].Count * look.Cell.Step, 3 * look.Cell.Step), new Skin().Out(out Skin board)),
            Ui.Text("number", look.Number.Inside, $"{line + 1}", new(look.NumberSize, Weight.ExtraBold, SKColors.White)).As(out Label number));
        show += () =>
        {
            bool on = chosen.Contains(line);
            (face.Drawing, board.Drawing) = (look.Face(on), look.Picture(line, lines[line], on));
            number.Colour = on ? SKColors.White : Palette.Soft;
        };
        return tile.Sounding(AtOnce ? "sl7_click" : "button_click");
    }

    /// <summary>The number of lines, and what they cost together.</summary>
    public Node Total(Box box, float size = 24)
    {
        total = Ui.Well("total", box, 16, 0.62f,
            Ui.Text("count", TextPlace.Left(20, box.Height / 2 + 7).Inside, "", new(20, Weight.SemiBold, Palette.Soft)).As(out Label count),
            new Node("sum", In(box.Width / 2, 0, box.Width / 2 - 20, box.Height), new Row { Gap = 8, Align = 1 },
                Ui.Coin(In(0, 0, 1.1f * size, 1.1f * size)),
                new Node("gold", In(0, 0, 0, 0), new Label("", new(size, Weight.ExtraBold, Palette.Gold2)) { Fit = true }.Out(out Label sum))));
        show += () =>
        {
            count.Text = $"{chosen.Count} dòng × {stake.Bet:N0}";
            sum.Text = $"{(long)chosen.Count * stake.Bet:N0}";
        };
        return total;
    }

    // ---- the choice

    protected override void OnEnable()
    {
        Load();
        stake.Changed.Listen(UntilDisabled, _ =>
        {
            if (AtOnce)
            {
                Load();
            }

            show();
        });
        show();
    }

    private void Load()
    {
        chosen.Clear();
        chosen.UnionWith(stake.Lines);
    }

    /// <summary>What he has chosen up to now, whether or not it counts already.</summary>
    public IReadOnlyCollection<int> Chosen => chosen;

    /// <param name="takes">Gets the number that the player sees: lines count from 1 there.</param>
    public void Choose(Func<int, bool> takes)
    {
        chosen.Clear();
        chosen.UnionWith(Those(takes));
        Report();
    }

    private IEnumerable<int> Those(Func<int, bool> takes) => Enumerable.Range(0, lines.Count).Where(line => takes(line + 1));

    private void Toggle(int line)
    {
        if (!chosen.Remove(line))
        {
            chosen.Add(line);
        }

        Report();
    }

    private void Report()
    {
        if (AtOnce)
        {
            stake.Choose(chosen);
        }

        show();
    }

    /// <summary>The choice counts from now on. Without a line it is false, and the player is told.</summary>
    public bool Take()
    {
        if (chosen.Count == 0)
        {
            AskForOne();
            return false;
        }

        stake.Choose(chosen);
        return true;
    }

    // In place of the total, which is nothing: no line that he may want lies under it.
    private void AskForOne()
    {
        Toasts.Show(Node, Toast.Hint, "Chọn ít nhất một dòng", total == null ? 0 : total.Box.Middle.Y - 29);
        foreach (Node text in total?.Children ?? [])
        {
            text.Veil = 1;
            text.VeilTo(0, Motion.ToastOut).With(delay: Motion.ToastIn + Motion.ToastStays);
        }
    }
}
