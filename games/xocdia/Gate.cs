using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>A chip on the table.</summary>
/// <param name="Slot">Of whoever it belongs to.</param>
/// <param name="Goal">Where it lies, or will.</param>
internal sealed record TableChip(Node Node, int Slot, int Units, Vector2 Goal);

/// <summary>One of the six areas to bet on: what lies there, and how much of it is the player's own.</summary>
internal sealed class Gate(int id) : ControlLook
{
    /// <summary>Even and odd are large; of the small ones 2 and 3 stand on the side of even, 4 and 5 on that of odd.</summary>
    public const int Even = 0, Odd = 1, FirstSide = 2, Count = 6;

    /// <summary>What a small gate pays for each Gold on it: four coins of one colour, or three.</summary>
    public const int FourPays = 15, ThreePays = 3;

    private const float Scale = 0.86f; // that of the whole board
    private const float Hovered = 0.3f, Pressed = 0.6f, Awaited = 0.4f; // the light then
    private const float HalfWord = 120, UnderWord = 88; // which would hide a chip
    private static readonly string[] pictures = ["even", "odd", "four-white", "four-red", "three-white", "three-red"];
    private static readonly TextStyle[] words =
    [
        new TextStyle(54, Weight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D #E8901A") { Shadow = 4 }.Outlined(9, Palette.Red4),
        new TextStyle(54, Weight.ExtraBold, "#FFFFFF #E4EBFF #A9BCF6") { Shadow = 4 }.Outlined(9, "#141F66"),
    ];

    private Vector2? aim;
    private CountUp sum = null!;
    private Node light = null!, own = null!, cloth = null!;
    private Label ownGold = null!;
    private Button button = null!;

    public int Id => id;

    /// <summary>In the order in which they were laid, also while they are on their way there.</summary>
    public List<TableChip> Chips { get; } = [];

    /// <summary>Where chips lie: under the words.</summary>
    public Node Cloth => cloth;

    /// <summary>Bets are taken.</summary>
    public bool IsOpen { set => button.Usable = value; }

    public static string NameOf(int gate) => gate == Even ? "CHẴN" : "LẺ";

    private static bool IsLarge(int gate) => gate < FirstSide;

    /// <summary>Of a chip that lies here, as a share of one that flies.</summary>
    public float ChipScale => IsLarge(id) ? 0.6f : 0.54f;

    // ---- the look

    public static Node Make(int id, Action clicked)
    {
        bool large = IsLarge(id);
        (float x, float y, float width, float height) = large ? (20 + 612 * id, 20, 598, 214) : (20 + 306 * (id - FirstSide), 248, 292, 152);
        Box box = In(x * Scale, y * Scale, width * Scale, height * Scale);
        string picture = "xocdia/gate-" + pictures[id];
        float middle = box.Width / 2;
        TextStyle gold = large ? new(23, Weight.ExtraBold, Palette.GoldText) : Texts.Money.Sized(19);
        Gate gate = new(id);
        return new Node("gate" + id, box, gate, new Button { Sound = "", Clicked = clicked }.Out(out gate.button), new FocusMark(16),
            Ui.Picture("plate", All, picture),
            Ui.Picture("light", All, picture + "-lit").Faded(0).As(out gate.light),
            Ui.Group("chips", All).As(out gate.cloth),
            Ui.Group("word", All, large ? [Ui.Text("text", TextPlace.Mid(middle, 80 * Scale).Inside, NameOf(id), words[id])] : []),
            Ui.Text("sum", TextPlace.Mid(middle, (large ? 176 : 119) * Scale + 0.36f * gold.Size, large ? 210 : 180).Inside, "", gold)
                .With(new CountUp { Format = static gold => gold == 0 ? "" : AppUtil.FormatThousands(gold) }).As(out gate.sum),
            gate.OwnStake(box));
    }

    // In the outer corners of the large gates: the balance that weighs them stands between.
    private Node OwnStake(Box gate)
    {
        bool large = IsLarge(id);
        float high = large ? 30 : 26;
        own = id switch
        {
            Even => new("own") { Pivot = new(0, 0.5f), Box = In(10, -6, 0, high) },
            Odd => new("own") { Pivot = new(1, 0.5f), Box = In(gate.Width - 10, -6, 0, high) },
            _ => new("own") { Box = In(gate.Width / 2, gate.Height - 11, 0, high) },
        };
        return own.With(new Skin(new Surface(Palette.GoldFace, 99) { Line = Palette.Gold4, LineWidth = 1.5f, Shadow = (4, 4, 0.45f) }),
            new Node("gold", All, new Label("", new(large ? 18 : 16, Weight.ExtraBold, Palette.Brown)) { Maximum = 200 }.Out(out ownGold))).Hidden();
    }

    // ---- the money

    /// <summary>What all have bet here.</summary>
    public long Total
    {
        get;
        set
        {
            field = Math.Max(0, value);
            sum.Show(field, atOnce: field == 0);
        }
    }

    /// <summary>What the player himself has.</summary>
    public long Own
    {
        get;
        set
        {
            bool grows = value > field;
            field = Math.Max(0, value);
            ShowOwn();
            ownGold.Text = AppUtil.FormatThousands(field);
            own.Width = ownGold.PreferredWidth + 24;
            if (grows)
            {
                own.Scale = new(1.2f);
                own.ScaleTo(1, 0.16);
            }
        }
    }

    /// <summary>The player has asked for it back and sees it no more.</summary>
    public bool HidesOwn
    {
        get;
        set
        {
            field = value;
            ShowOwn();
        }
    }

    private void ShowOwn() => own.Active = Own > 0 && !HidesOwn;

    // ---- chips

    /// <summary>A place for a chip: where the player has let it go, if it can be seen there, or well inside and away from the others.</summary>
    /// <returns>On the canvas.</returns>
    public Vector2 PlaceFor(Vector2? aim)
    {
        const float Room = 24; // for the chip itself
        const int Tries = 5;
        if (aim is { } point)
        {
            Vector2 place = Vector2.Clamp(Node.FromCanvasPoint(point), new(Room), Node.Size - new Vector2(Room));
            bool isOnWord = IsLarge(id) && Math.Abs(place.X - Node.Width / 2) < HalfWord;
            return Node.ToCanvasPoint(isOnWord ? place with { Y = Math.Max(place.Y, UnderWord) } : place);
        }

        Vector2[] lying = [.. Chips.Select(static chip => chip.Goal)];
        return Enumerable.Range(0, Tries).Select(_ => AnyPlace()).MaxBy(place => lying.Select(other => Vector2.Distance(other, place)).DefaultIfEmpty().Min());
    }

    private Vector2 AnyPlace()
    {
        const float Edge = 60;
        (float top, float bottom) = IsLarge(id) ? (UnderWord, 124) : (66, 76); // between what the gate is called and its sum
        return Node.ToCanvasPoint(new(Between(Edge, Node.Width - Edge), Between(top, bottom)));

        float Between(float from, float to) => from + Math.Max(0, to - from) * (float)Host.Random.NextDouble();
    }

    /// <summary>Where the player has just let a chip go, unless a key did it.</summary>
    public Vector2? TakeAim()
    {
        Vector2? taken = aim;
        aim = null;
        return taken;
    }

    /// <summary>Hands over those that leave, so that no chip leaves twice.</summary>
    public List<TableChip> Take(int? slot = null)
    {
        List<TableChip> taken = [.. Chips.Where(chip => slot == null || chip.Slot == slot)];
        Chips.RemoveAll(taken.Contains);
        return taken;
    }

    /// <summary>Nothing of the match lies here any more.</summary>
    public void Clear()
    {
        (Total, Own, Wins) = (0, 0, false);
        Chips.Clear();
        Cloth.DestroyChildren();
    }

    // ---- light

    /// <summary>It has won.</summary>
    public bool Wins
    {
        get;
        set
        {
            field = value;
            light.FadeTo(value ? 1 : 0, 0.15);
        }
    }

    /// <summary>The player has won here.</summary>
    public void Beat() => Node.ScaleTo(1.04f, 0.1).Then(() => Node.ScaleTo(1, 0.1));

    /// <summary>The server has still to decide on a bet of the player's: until then the gate stays lit.</summary>
    public bool IsAwaited
    {
        get;
        set
        {
            if (value != field)
            {
                field = value;
                ShowLight();
            }
        }
    }

    protected override void OnState(ControlState state, bool atOnce) => ShowLight();

    private void ShowLight()
    {
        if (!Wins)
        {
            light.FadeTo(button.State switch { ControlState.Hover => Hovered, ControlState.Pressed => Pressed, _ => 0 } + (IsAwaited ? Awaited : 0), 0.1);
        }
    }

    // Ahead of the button, whose act asks for the place.
    protected override bool Takes(PointerStep step) => step == PointerStep.Click;

    protected override void OnPointer(PointerStep step, Pointer pointer)
    {
        if (button.IsUsable)
        {
            aim = pointer.Position;
        }
    }
}
