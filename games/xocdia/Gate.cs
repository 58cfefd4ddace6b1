using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>A chip on the table.</summary>
/// <param name="Slot">Of whoever it belongs to.</param>
/// <param name="TargetPosition">Where it lies, or will.</param>
internal sealed record TableChip(Node Node, int Slot, int Units, Vector2 TargetPosition);

/// <summary>One of the six areas to bet on: what lies there, and how much of it is the player's own.</summary>
internal sealed class Gate(int id) : ControlLook
{
    /// <summary>Even and odd are large; of the small ones 2 and 3 stand on the side of even, 4 and 5 on that of odd.</summary>
    public const int Even = 0, Odd = 1, FirstSideGate = 2, Count = 6;

    /// <summary>What a small gate pays for each Gold on it: four coins of one colour, or three.</summary>
    public const int FourAlikePayout = 15, ThreeAlikePayout = 3;

    private const float BoardScale = 0.86f; // that of the whole board
    private const float HoverLightAlpha = 0.3f, PressedLightAlpha = 0.6f, PendingLightAlpha = 0.4f; // the light then
    private const float NameHalfWidth = 120, NameBottom = 88; // which would hide a chip
    private static readonly string[] pictures = ["even", "odd", "four-white", "four-red", "three-white", "three-red"];
    private static readonly TextStyle[] nameStyles =
    [
        new TextStyle(54, FontWeight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D #E8901A") { ShadowOffset = 4 }.WithOutline(9, Palette.Red4),
        new TextStyle(54, FontWeight.ExtraBold, "#FFFFFF #E4EBFF #A9BCF6") { ShadowOffset = 4 }.WithOutline(9, "#141F66"),
    ];

    private Vector2? dropPoint;
    private CountUp totalCounter = null!;
    private Node light = null!, ownBetPlate = null!, chipLayer = null!;
    private Label ownBetLabel = null!;
    private Button button = null!;

    public int Id => id;

    /// <summary>In the order in which they were laid, also while they are on their way there.</summary>
    public List<TableChip> Chips { get; } = [];

    /// <summary>Where chips lie: under the words.</summary>
    public Node ChipLayer => chipLayer;

    /// <summary>Bets are taken.</summary>
    public bool IsOpen { set => button.Usable = value; }

    public static string NameOf(int gate) => gate == Even ? "CHẴN" : "LẺ";

    private static bool IsLarge(int gate) => gate < FirstSideGate;

    /// <summary>Of a chip that lies here, as a share of one that flies.</summary>
    public float ChipScale => IsLarge(id) ? 0.6f : 0.54f;

    // ---- the look

    public static Node Make(int id, Action clicked)
    {
        bool large = IsLarge(id);
        (float x, float y, float width, float height) = large ? (20 + 612 * id, 20, 598, 214) : (20 + 306 * (id - FirstSideGate), 248, 292, 152);
        Box box = InParent(x * BoardScale, y * BoardScale, width * BoardScale, height * BoardScale);
        string picture = "xocdia/gate-" + pictures[id];
        float middle = box.Width / 2;
        TextStyle gold = large ? new(23, FontWeight.ExtraBold, Palette.GoldText) : TextStyles.Money.WithSize(19);
        Gate gate = new(id);
        return new Node("gate" + id, box, gate, new Button { ClickSound = "", Clicked = clicked }.AssignTo(out gate.button), new FocusRingOverlay(16),
            Ui.Picture("plate", FillParent, picture),
            Ui.Picture("light", FillParent, picture + "-lit").Faded(0).AssignTo(out gate.light),
            Ui.Group("chips", FillParent).AssignTo(out gate.chipLayer),
            Ui.Group("word", FillParent, large ? [Ui.Text("text", TextPosition.Centre(middle, 80 * BoardScale).InParent, NameOf(id), nameStyles[id])] : []),
            Ui.Text("sum", TextPosition.Centre(middle, (large ? 176 : 119) * BoardScale + 0.36f * gold.Size, large ? 210 : 180).InParent, "", gold)
                .With(new CountUp { Format = static gold => gold == 0 ? "" : AppUtil.FormatThousands(gold) }).AssignTo(out gate.totalCounter),
            gate.MakeOwnBetPlate(box));
    }

    // In the outer corners of the large gates: the balance that weighs them stands between.
    private Node MakeOwnBetPlate(Box gate)
    {
        bool large = IsLarge(id);
        float high = large ? 30 : 26;
        ownBetPlate = id switch
        {
            Even => new("own") { Pivot = new(0, 0.5f), Box = InParent(10, -6, 0, high) },
            Odd => new("own") { Pivot = new(1, 0.5f), Box = InParent(gate.Width - 10, -6, 0, high) },
            _ => new("own") { Box = InParent(gate.Width / 2, gate.Height - 11, 0, high) },
        };
        return ownBetPlate.With(new DrawingView(new Surface(Palette.GoldFace, 99) { Line = Palette.Gold4, LineWidth = 1.5f, Shadow = (4, 4, 0.45f) }),
            new Node("gold", FillParent, new Label("", new(large ? 18 : 16, FontWeight.ExtraBold, Palette.Brown)) { MaxWidth = 200 }.AssignTo(out ownBetLabel))).Hidden();
    }

    // ---- the money

    /// <summary>What all have bet here.</summary>
    public long TotalBet
    {
        get;
        set
        {
            field = Math.Max(0, value);
            totalCounter.Show(field, immediately: field == 0);
        }
    }

    /// <summary>What the player himself has.</summary>
    public long OwnBet
    {
        get;
        set
        {
            bool grows = value > field;
            field = Math.Max(0, value);
            UpdateOwnBetPlate();
            ownBetLabel.Text = AppUtil.FormatThousands(field);
            ownBetPlate.Width = ownBetLabel.PreferredWidth + 24;
            if (grows)
            {
                ownBetPlate.Scale = new(1.2f);
                ownBetPlate.ScaleTo(1, 0.16);
            }
        }
    }

    /// <summary>The player has asked for it back and sees it no more.</summary>
    public bool HidesOwnBet
    {
        get;
        set
        {
            field = value;
            UpdateOwnBetPlate();
        }
    }

    private void UpdateOwnBetPlate() => ownBetPlate.Active = OwnBet > 0 && !HidesOwnBet;

    // ---- chips

    /// <summary>A place for a chip: where the player has let it go, if it can be seen there, or well inside and away from the others.</summary>
    /// <returns>On the canvas.</returns>
    public Vector2 FindChipPosition(Vector2? dropPoint)
    {
        const float Room = 24; // for the chip itself
        const int Tries = 5;
        if (dropPoint is { } point)
        {
            Vector2 place = Vector2.Clamp(Node.FromCanvasPoint(point), new(Room), Node.Size - new Vector2(Room));
            bool isOnWord = IsLarge(id) && Math.Abs(place.X - Node.Width / 2) < NameHalfWidth;
            return Node.ToCanvasPoint(isOnWord ? place with { Y = Math.Max(place.Y, NameBottom) } : place);
        }

        Vector2[] lying = [.. Chips.Select(static chip => chip.TargetPosition)];
        return Enumerable.Range(0, Tries).Select(_ => GetRandomPosition()).MaxBy(place => lying.Select(other => Vector2.Distance(other, place)).DefaultIfEmpty().Min());
    }

    private Vector2 GetRandomPosition()
    {
        const float Edge = 60;
        (float top, float bottom) = IsLarge(id) ? (NameBottom, 124) : (66, 76); // between what the gate is called and its sum
        return Node.ToCanvasPoint(new(RandomBetween(Edge, Node.Width - Edge), RandomBetween(top, bottom)));

        float RandomBetween(float from, float to) => from + Math.Max(0, to - from) * (float)Host.Random.NextDouble();
    }

    /// <summary>Where the player has just let a chip go, unless a key did it.</summary>
    public Vector2? TakeDropPoint()
    {
        Vector2? taken = dropPoint;
        dropPoint = null;
        return taken;
    }

    /// <summary>Hands over those that leave, so that no chip leaves twice.</summary>
    public List<TableChip> TakeChips(int? slot = null)
    {
        List<TableChip> taken = [.. Chips.Where(chip => slot == null || chip.Slot == slot)];
        Chips.RemoveAll(taken.Contains);
        return taken;
    }

    /// <summary>Nothing of the match lies here any more.</summary>
    public void Clear()
    {
        (TotalBet, OwnBet, HasWon) = (0, 0, false);
        Chips.Clear();
        ChipLayer.DestroyChildren();
    }

    // ---- light

    /// <summary>It has won.</summary>
    public bool HasWon
    {
        get;
        set
        {
            field = value;
            light.FadeTo(value ? 1 : 0, 0.15);
        }
    }

    /// <summary>The player has won here.</summary>
    public void Pulse() => Node.ScaleTo(1.04f, 0.1).Then(() => Node.ScaleTo(1, 0.1));

    /// <summary>The server has still to decide on a bet of the player's: until then the gate stays lit.</summary>
    public bool IsBetPending
    {
        get;
        set
        {
            if (value != field)
            {
                field = value;
                UpdateLight();
            }
        }
    }

    protected override void OnStateChanged(ControlState state, bool immediately) => UpdateLight();

    private void UpdateLight()
    {
        if (!HasWon)
        {
            light.FadeTo(button.State switch { ControlState.Hover => HoverLightAlpha, ControlState.Pressed => PressedLightAlpha, _ => 0 } + (IsBetPending ? PendingLightAlpha : 0), 0.1);
        }
    }

    // Ahead of the button, whose act asks for the place.
    protected override bool Accepts(PointerEvent step) => step == PointerEvent.Click;

    protected override void OnPointer(PointerEvent step, Pointer pointer)
    {
        if (button.AcceptsInput)
        {
            dropPoint = pointer.Position;
        }
    }
}
