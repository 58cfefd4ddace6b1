using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>A chip on the table.</summary>
/// <param name="PlayerSlot">Slot of the player who has bet the chip.</param>
/// <param name="Units">Value of the chip, as a multiple of the table's bet.</param>
/// <param name="TargetPosition">Where the chip lies or will land, on the canvas.</param>
internal sealed record TableChip(Node Node, int PlayerSlot, int Units, Vector2 TargetPosition);

/// <summary>
/// A gate is one of the six areas of the board on which players bet. It shows the chips, the total, and the player's own bet.
/// </summary>
internal sealed class Gate(int id) : ControlLook
{
    /// <summary>Even and odd are the large gates. Gates 2 and 3 are the small side gates of even, gates 4 and 5 those of odd.</summary>
    public const int Even = 0, Odd = 1, FirstSideGate = 2, Count = 6;

    /// <summary>The prize of a side gate, as a multiple of the bet, for four coins of the same colour and for three.</summary>
    public const int FourSameColourMultiplier = 15, ThreeSameColourMultiplier = 3;

    private const float BoardScale = 0.86f; // the scale at which the board is drawn
    private const float HoverLightAlpha = 0.3f, PressedLightAlpha = 0.6f, PendingLightAlpha = 0.4f;
    private const float NameHalfWidth = 120, NameBottom = 88; // chips are not placed on the gate's name, because the name would hide them
    private static readonly string[] pictures = ["even", "odd", "four-white", "four-red", "three-white", "three-red"];
    private static readonly TextStyle[] nameStyles =
    [
        new TextStyle(54, FontWeight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D #E8901A") { ShadowOffset = 4 }.WithOutline(9, Palette.Red4),
        new TextStyle(54, FontWeight.ExtraBold, "#FFFFFF #E4EBFF #A9BCF6") { ShadowOffset = 4 }.WithOutline(9, "#141F66"),
    ];

    private Vector2? latestClickedPoint;
    private CountUp totalCounter = null!;
    private Node light = null!, ownBetPlate = null!, chipLayer = null!;
    private Label ownBetLabel = null!;
    private Button button = null!;

    public int Id => id;

    /// <summary>The chips on this gate in the order of the bets, including those that are still flying to it.</summary>
    public List<TableChip> Chips { get; } = [];

    /// <summary>The node that contains the chips, below the gate's texts.</summary>
    public Node ChipLayer => chipLayer;

    /// <summary>Whether the player can bet on this gate now.</summary>
    public bool IsOpen { set => button.Usable = value; }

    public static string NameOf(int gate) => gate == Even ? "CHẴN" : "LẺ";

    private static bool IsLarge(int gate) => gate < FirstSideGate;

    /// <summary>Scale of a chip on this gate, relative to a flying chip.</summary>
    public float ChipScale => IsLarge(id) ? 0.6f : 0.54f;

    // ---- layout

    public static Node MakeNode(int id, Action clicked)
    {
        bool isLarge = IsLarge(id);
        (float x, float y, float width, float height) = isLarge
            ? (20 + 612 * id, 20, 598, 214)
            : (20 + 306 * (id - FirstSideGate), 248, 292, 152);
        Box box = InParent(x * BoardScale, y * BoardScale, width * BoardScale, height * BoardScale);
        string picture = "xocdia/gate-" + pictures[id];
        float centreX = box.Width / 2;
        TextStyle totalStyle = isLarge ? new(23, FontWeight.ExtraBold, Palette.GoldText) : TextStyles.Money.WithSize(19);
        float totalY = (isLarge ? 176 : 119) * BoardScale + 0.36f * totalStyle.Size;
        Gate gate = new(id);
        return new Node("gate" + id, box, gate,
            new Button { ClickSound = "", Clicked = clicked }.AssignTo(out gate.button),
            new FocusRingOverlay(16),
            Ui.Picture("plate", FillParent, picture),
            Ui.Picture("light", FillParent, picture + "-lit").WithAlpha(0).AssignTo(out gate.light),
            Ui.Group("chips", FillParent).AssignTo(out gate.chipLayer),
            Ui.Group("word", FillParent, isLarge
                ? [Ui.Text("text", TextPosition.Centre(centreX, 80 * BoardScale).InParent, NameOf(id), nameStyles[id])]
                : []),
            Ui.Text("sum", TextPosition.Centre(centreX, totalY, isLarge ? 210 : 180).InParent, "", totalStyle)
                .With(new CountUp { FormatAmount = static gold => gold == 0 ? "" : AppUtil.FormatThousands(gold) })
                .AssignTo(out gate.totalCounter),
            gate.MakeOwnBetPlate(box));
    }

    // The plate of a large gate lies in its outer corner: the picture of a weighing scale covers the inner corners.
    private Node MakeOwnBetPlate(Box gateBox)
    {
        bool isLarge = IsLarge(id);
        float height = isLarge ? 30 : 26;
        ownBetPlate = id switch
        {
            Even => new("own") { Pivot = new(0, 0.5f), Box = InParent(10, -6, 0, height) },
            Odd => new("own") { Pivot = new(1, 0.5f), Box = InParent(gateBox.Width - 10, -6, 0, height) },
            _ => new("own") { Box = InParent(gateBox.Width / 2, gateBox.Height - 11, 0, height) },
        };
        Surface plateSurface = new(Palette.GoldFace, 99) { Line = Palette.Gold4, LineWidth = 1.5f, Shadow = (4, 4, 0.45f) };
        TextStyle goldStyle = new(isLarge ? 18 : 16, FontWeight.ExtraBold, Palette.Brown);
        return ownBetPlate.With(
            new DrawingView(plateSurface),
            new Node("gold", FillParent, new Label("", goldStyle) { MaxWidth = 200 }.AssignTo(out ownBetLabel)))
            .Hidden();
    }

    // ---- bets

    /// <summary>The bets of all players on this gate, in Gold.</summary>
    public long TotalBet
    {
        get;
        set
        {
            field = Math.Max(0, value);
            totalCounter.Show(field, immediately: field == 0);
        }
    }

    /// <summary>The part of <see cref="TotalBet"/> that belongs to the player.</summary>
    public long OwnBet
    {
        get;
        set
        {
            bool hasGrown = value > field;
            field = Math.Max(0, value);
            UpdateOwnBetPlate();
            ownBetLabel.Text = AppUtil.FormatThousands(field);
            ownBetPlate.Width = ownBetLabel.PreferredWidth + 24;
            if (hasGrown)
            {
                ownBetPlate.Scale = new(1.2f);
                ownBetPlate.ScaleTo(1, 0.16);
            }
        }
    }

    /// <summary>Whether the player's own bet is hidden, because the player has requested a refund.</summary>
    public bool IsOwnBetHidden
    {
        get;
        set
        {
            field = value;
            UpdateOwnBetPlate();
        }
    }

    private void UpdateOwnBetPlate() => ownBetPlate.Active = OwnBet > 0 && !IsOwnBetHidden;

    // ---- chips

    /// <summary>
    /// Returns a position for a new chip: near the clicked point or, if there is none, at random but away from other chips.
    /// </summary>
    /// <returns>A point on the canvas.</returns>
    public Vector2 FindChipPosition(Vector2? clickedPoint)
    {
        const float Margin = 24; // keeps the whole chip inside the gate
        const int AttemptCount = 5;
        if (clickedPoint is { } point)
        {
            Vector2 position = Vector2.Clamp(Node.FromCanvasPoint(point), new(Margin), Node.Size - new Vector2(Margin));
            bool isAtName = IsLarge(id) && Math.Abs(position.X - Node.Width / 2) < NameHalfWidth;
            return Node.ToCanvasPoint(isAtName ? position with { Y = Math.Max(position.Y, NameBottom) } : position);
        }

        Vector2[] chipPositions = [.. Chips.Select(static chip => chip.TargetPosition)];
        return Enumerable.Range(0, AttemptCount)
            .Select(_ => GetRandomPosition())
            .MaxBy(candidate => chipPositions.Select(chipPosition => Vector2.Distance(chipPosition, candidate)).DefaultIfEmpty().Min());
    }

    private Vector2 GetRandomPosition()
    {
        const float SideMargin = 60;
        (float top, float bottom) = IsLarge(id) ? (NameBottom, 124) : (66, 76); // between the gate's name and the total bet
        return Node.ToCanvasPoint(new(RandomBetween(SideMargin, Node.Width - SideMargin), RandomBetween(top, bottom)));

        float RandomBetween(float from, float to) => from + Math.Max(0, to - from) * (float)Host.Random.NextDouble();
    }

    /// <summary>
    /// Returns the point of the latest click, or null if the gate was pressed with a key. Each click is returned only once.
    /// </summary>
    public Vector2? TakeClickedPoint()
    {
        Vector2? point = latestClickedPoint;
        latestClickedPoint = null;
        return point;
    }

    /// <summary>Removes and returns the chips of one player, or all chips if the slot is null. The caller then moves the chips.</summary>
    public List<TableChip> TakeChips(int? slot = null)
    {
        List<TableChip> takenChips = [.. Chips.Where(chip => slot == null || chip.PlayerSlot == slot)];
        Chips.RemoveAll(takenChips.Contains);
        return takenChips;
    }

    /// <summary>Removes the chips and bets of the last match.</summary>
    public void Clear()
    {
        TotalBet = 0;
        OwnBet = 0;
        HasWon = false;
        Chips.Clear();
        ChipLayer.DestroyChildren();
    }

    // ---- light

    /// <summary>Whether the gate has won. Winning gates are lit.</summary>
    public bool HasWon
    {
        get;
        set
        {
            field = value;
            light.FadeTo(value ? 1 : 0, 0.15);
        }
    }

    /// <summary>Enlarges the gate for a moment to show that the player has won there.</summary>
    public void Pulse() => Node.ScaleTo(1.04f, 0.1).Then(() => Node.ScaleTo(1, 0.1));

    /// <summary>
    /// Whether the player has bet on this gate and the server has neither accepted nor refused the bet yet. The gate is lit until then.
    /// </summary>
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
            float stateAlpha = button.State switch
            {
                ControlState.Hover => HoverLightAlpha,
                ControlState.Pressed => PressedLightAlpha,
                _ => 0,
            };
            light.FadeTo(stateAlpha + (IsBetPending ? PendingLightAlpha : 0), 0.1);
        }
    }

    // The gate receives the click before the button does, because the handler of the button needs the clicked point.
    protected override bool Accepts(PointerEvent pointerEvent) => pointerEvent == PointerEvent.Click;

    protected override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        if (button.AcceptsInput)
        {
            latestClickedPoint = pointer.Position;
        }
    }
}
