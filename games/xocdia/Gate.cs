using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>
/// A gate is one of the six areas of the board on which players bet. It shows the chips, the total, and the player's own bet.
/// </summary>
internal sealed class Gate(int id) : ControlLook
{
    /// <summary>Even and odd are the large gates. The others are small side gates, which stand for an exact number of red coins.</summary>
    public const int Even = 0, Odd = 1, FourWhite = 2, FourRed = 3, ThreeWhite = 4, ThreeRed = 5;
    public const int Count = 6;

    private const float BoardScale = 0.86f; // the scale at which the board is drawn
    private const float HoverLightAlpha = 0.3f, PressedLightAlpha = 0.6f, PendingLightAlpha = 0.4f;
    private static readonly string[] pictures = ["even", "odd", "four-white", "four-red", "three-white", "three-red"];
    private static readonly TextStyle[] nameStyles =
    [
        new TextStyle(54, FontWeight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D #E8901A") { ShadowOffset = 4 }.WithOutline(9, Palette.Red4),
        new TextStyle(54, FontWeight.ExtraBold, "#FFFFFF #E4EBFF #A9BCF6") { ShadowOffset = 4 }.WithOutline(9, "#141F66"),
    ];

    private Vector2? latestClickedPoint;
    private bool isBetPending, isOwnBetHidden;
    private CountUp totalCounter = null!;
    private Node light = null!, ownBetPlate = null!;
    private Label ownBetLabel = null!;
    private Button button = null!;

    public int Id => id;
    public bool IsLarge => id is Even or Odd;

    public ChipPile Pile { get; } = new(isLarge: id is Even or Odd);

    /// <summary>Whether the player can bet on this gate now.</summary>
    public bool IsOpen { set => button.Usable = value; }

    public static string NameOf(int gate) => gate == Even ? "CHẴN" : "LẺ";

    // ---- layout

    /// <param name="clicked">Called with the clicked point on the canvas, or null if the gate was pressed with a key.</param>
    public Node MakeNode(Action<Vector2?> clicked)
    {
        (float x, float y, float width, float height) = IsLarge
            ? (20 + 612 * id, 20, 598, 214)
            : (20 + 306 * (id - FourWhite), 248, 292, 152);
        Box box = InParent(x * BoardScale, y * BoardScale, width * BoardScale, height * BoardScale);
        string picture = "xocdia/gate-" + pictures[id];
        float centreX = box.Width / 2;
        TextStyle totalStyle = IsLarge ? new(23, FontWeight.ExtraBold, Palette.GoldText) : TextStyles.Money.WithSize(19);
        float totalY = (IsLarge ? 176 : 119) * BoardScale + 0.36f * totalStyle.Size;
        return new Node("gate" + id, box, this,
            new Button { ClickSound = "", Clicked = () => clicked(TakeClickedPoint()) }.AssignTo(out button),
            new FocusRingOverlay(16),
            Ui.Picture("plate", FillParent, picture),
            Ui.Picture("light", FillParent, picture + "-lit").WithAlpha(0).AssignTo(out light),
            Ui.Group("chips", FillParent, Pile),
            Ui.Group("word", FillParent, IsLarge
                ? [Ui.Text("text", TextPosition.Centre(centreX, 80 * BoardScale).InParent, NameOf(id), nameStyles[id])]
                : []),
            Ui.Text("sum", TextPosition.Centre(centreX, totalY, IsLarge ? 210 : 180).InParent, "", totalStyle)
                .With(new CountUp { FormatAmount = static gold => gold == 0 ? "" : AppUtil.FormatThousands(gold) })
                .AssignTo(out totalCounter),
            MakeOwnBetPlate(box));
    }

    // The plate of a large gate lies in its outer corner: the picture of a weighing scale covers the inner corners.
    private Node MakeOwnBetPlate(Box gateBox)
    {
        float height = IsLarge ? 30 : 26;
        ownBetPlate = id switch
        {
            Even => new("own") { Pivot = new(0, 0.5f), Box = InParent(10, -6, 0, height) },
            Odd => new("own") { Pivot = new(1, 0.5f), Box = InParent(gateBox.Width - 10, -6, 0, height) },
            _ => new("own") { Box = InParent(gateBox.Width / 2, gateBox.Height - 11, 0, height) },
        };
        Surface plateSurface = new(Palette.GoldFace, 99) { Line = Palette.Gold4, LineWidth = 1.5f, Shadow = (4, 4, 0.45f) };
        TextStyle goldStyle = new(IsLarge ? 18 : 16, FontWeight.ExtraBold, Palette.Brown);
        return ownBetPlate.With(
            new DrawingView(plateSurface),
            new Node("gold", FillParent, new Label("", goldStyle) { MaxWidth = 200 }.AssignTo(out ownBetLabel)))
            .Hidden();
    }

    // ---- bets

    /// <summary>The bets of all players on this gate, in Gold.</summary>
    public long TotalBet { get; private set; }

    /// <summary>The part of <see cref="TotalBet"/> that belongs to the player.</summary>
    public long OwnBet { get; private set; }

    /// <summary>The Gold that the winners get if this gate wins, in addition to their bets. Less likely gates pay more.</summary>
    public long Payout => TotalBet * id switch
    {
        Even or Odd => 1,
        FourWhite or FourRed => 15,
        _ => 3,
    };

    public void AddBet(long gold, bool isOwn)
    {
        SetTotalBet(TotalBet + gold);
        if (isOwn)
        {
            SetOwnBet(OwnBet + gold);
            ownBetPlate.Scale = new(1.2f);
            ownBetPlate.ScaleTo(1, 0.16);
        }
    }

    public void RemoveBet(long gold) => SetTotalBet(TotalBet - gold);

    public void RemoveOwnBet() => SetOwnBet(0);

    /// <summary>Removes the bets of all players. Their chips stay.</summary>
    public void RemoveAllBets()
    {
        SetTotalBet(0);
        SetOwnBet(0);
    }

    private void SetTotalBet(long gold)
    {
        TotalBet = Math.Max(0, gold);
        totalCounter.Show(TotalBet, immediately: TotalBet == 0);
    }

    private void SetOwnBet(long gold)
    {
        OwnBet = gold;
        UpdateOwnBetPlate();
        ownBetLabel.Text = AppUtil.FormatThousands(gold);
        ownBetPlate.Width = ownBetLabel.PreferredWidth + 24;
    }

    private void UpdateOwnBetPlate() => ownBetPlate.Active = OwnBet > 0 && !isOwnBetHidden;

    /// <summary>Shows which of the player's requests the server has not decided yet.</summary>
    /// <param name="hasPendingBet">Whether the player has sent a bet on this gate. The gate is lit until the server has decided it.</param>
    /// <param name="hasPendingWithdrawal">Whether the player wants all bets back. Their bet is hidden until the server has decided.</param>
    public void ShowPendingRequests(bool hasPendingBet, bool hasPendingWithdrawal)
    {
        if (hasPendingBet != isBetPending)
        {
            isBetPending = hasPendingBet;
            UpdateLight();
        }

        isOwnBetHidden = hasPendingWithdrawal;
        UpdateOwnBetPlate();
    }

    // ---- light

    /// <summary>Whether the gate has won. Winning gates are lit.</summary>
    public bool HasWon { get; private set; }

    /// <summary>Lights the gate if it has won. If the player has bet on it, the gate also grows for a moment.</summary>
    public void ShowResult(bool hasWon)
    {
        HasWon = hasWon;
        light.FadeTo(hasWon ? 1 : 0, 0.15);
        if (hasWon && OwnBet > 0)
        {
            Node.ScaleTo(1.04f, 0.1).Then(() => Node.ScaleTo(1, 0.1));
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
            light.FadeTo(stateAlpha + (isBetPending ? PendingLightAlpha : 0), 0.1);
        }
    }

    // ---- clicks

    // The gate receives the click before the button does, because the handler of the button needs the clicked point.
    protected override bool Accepts(PointerEvent pointerEvent) => pointerEvent == PointerEvent.Click;

    protected override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        if (button.AcceptsInput)
        {
            latestClickedPoint = pointer.Position;
        }
    }

    private Vector2? TakeClickedPoint()
    {
        Vector2? point = latestClickedPoint;
        latestClickedPoint = null; // the next press can come from a key
        return point;
    }
}
