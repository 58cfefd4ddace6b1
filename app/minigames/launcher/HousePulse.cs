/*
 * Shows the state of the dice round on the floating button and, if there is one, on the wheel's
 * own plate. OnUpdate reads HouseRound in each update, packs what matters into the tuple "shown"
 * and calls Show only when that differs. Show then chooses between the plain seconds, the
 * countdown and the winner, of which at most one is visible on the button. Make fills the node
 * fields, so it must run before the first update.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>
/// The dice round on the floating button: its seconds, the last five of the bets in the place of everything else, and the
/// side that has won. While the game's own window is open the button keeps quiet.
/// </summary>
internal sealed class HousePulse : Component
{
    private const double OneBeat = 0.125, LastBeat = 0.12, Wave = 0.6;
    private static readonly Fill plenty = Palette.Clock, fewer = "#F0A02A #9A4A10", few = "#E23A2E #A3131F";

    private HouseRound round = null!;
    private Node seconds = null!, last = null!, wave = null!, result = null!;
    private Ring ring = null!;
    private Skin plate = null!;
    private Rays rays = null!;
    private Label word = null!;
    /// <summary>
    /// What was last drawn. Its default, without seconds or winner, matches the nodes that Make
    /// creates hidden, so nothing needs drawing until the state differs.
    /// </summary>
    private (int? Seconds, bool Betting, int? Winner, bool InSight, bool Open) shown;

    /// <summary>The wheel of games is open: there the seconds stand beside their game.</summary>
    public Func<bool> WheelIsOpen { get; set; } = static () => false;

    /// <summary>The same seconds on the wheel; the small panel has none.</summary>
    public required Node? OnWheel { get; init; }

    /// <summary>Turns behind the button.</summary>
    public required Node Light { get; init; }

    /// <summary>What lies on the button; its middle is at 49, 49.</summary>
    public Node[] Make() =>
    [
        Disc("seconds", 15, 15, 23, 24).Hidden().As(out seconds),
        Ui.Group("last", All,
            Ui.Picture("glow", InDisc(49, 49, 62), "effects/glow-disc", Palette.Red1),
            Ui.Surface("wave", InDisc(49, 49, 39), new Surface(SKColors.Transparent, 99) { Line = Palette.Red1, LineWidth = 2 }).As(out wave),
            Ui.Surface("disc", InDisc(49, 49, 39), new Surface("#FF7A5C #E23A2E #A3131F", 99) { Line = Palette.LeafFrame, LineWidth = 4 }),
            new Node("ring", InDisc(49, 49, 35.5f), new Ring { Track = false, Width = 5, ArcWidth = 5, Plenty = Palette.GoldFace, Little = Palette.GoldFace }.Out(out ring)),
            Ui.Text("number", TextPlace.Mid(49, 66).Inside, "", new TextStyle(48, Weight.ExtraBold, SKColors.White).Outlined(7, Palette.Red4))).Hidden().As(out last),
        Ui.Group("result", All,
            new Node("rays", InDisc(49, 49, 78), new Rays(Palette.Gold2, 12).Out(out rays)),
            Ui.Surface("disc", InDisc(49, 49, 39), new Surface(few, 99) { Line = Palette.LeafFrame, LineWidth = 4 }).As(out plate),
            Ui.Text("word", TextPlace.Mid(49, 59, 72).Inside, "", new(29, Weight.ExtraBold, Palette.GoldText)).As(out word)).Hidden().As(out result),
    ];

    /// <summary>A round plate with seconds.</summary>
    public static Node Disc(string name, float x, float y, float radius, float size) => Ui.Surface(name, InDisc(x, y, radius), new Surface(plenty, 99) { Line = Palette.LeafFrame, LineWidth = 3 },
        Ui.Text("number", TextPlace.Mid(radius, radius + 0.36f * size, 2 * radius - 8).Inside, "", new TextStyle(size, Weight.ExtraBold, SKColors.White).Outlined(5, "#04261E")));

    protected override void OnCreated() => round = Host.Get<HouseRound>();

    protected override void OnUpdate(double time)
    {
        bool open = WheelIsOpen();
        int? left = round.SecondsAt(Host.Now);
        // The light also turns while the wheel is open, whatever the round does.
        Light.Active = open || round.Betting && !round.InSight;
        // A turn takes 2 seconds with the wheel open, otherwise 3 with more than 20 seconds left,
        // 1.4 with 11 to 20, and 0.9 below that. Unknown seconds also give 0.9, since comparing
        // null yields false.
        Light.Rotation = (Light.Rotation - (float)(time * 360 / (open ? 2 : left > 20 ? 3 : left > 10 ? 1.4 : 0.9))) % 360; // after a night small steps would be lost
        bool onLeft = Node.CanvasPosition.X < Host.CanvasWidth / 2 && !open;
        // 83 is 15 mirrored about the button's middle at 49, which keeps the plate on the side
        // away from the left edge.
        seconds.X = onLeft ? 83 : 15;

        (int?, bool, int?, bool, bool) now = (left, round.Betting, round.Winner, round.InSight, open);
        // The seconds are whole numbers, so the passing time alone causes one redraw a second, and
        // thus one beat for each number of the countdown.
        if (shown != now)
        {
            shown = now;
            Show(left);
        }
    }

    private void Show(int? left)
    {
        bool quiet = shown.InSight || shown.Open, ends = shown is { Betting: true, Seconds: <= 5 and > 0 };
        Write(seconds, quiet || ends || shown.Winner != null ? null : left);
        // This must come before the winner is written: HouseRound.End clears the time, so left is
        // null here and the plate is hidden, and the next block shows it again with the winner's
        // name.
        Write(OnWheel, left);
        if (shown is { Winner: { } winner, InSight: false } && OnWheel != null)
        {
            OnWheel.Active = true;
            OnWheel.SetText($"<size=22>{NameOf(winner)}</size>");
            OnWheel.Get<Skin>().Drawing = Plate(ColourOf(winner));
        }

        last.Active = ends && !quiet;
        if (last.Active)
        {
            // The value exists, because "ends" requires Seconds from 1 to 5 and shown was just set
            // from the same left.
            Beat(left!.Value);
        }

        bool tells = shown.Winner != null && !quiet;
        // Acts only when the visibility flips, so other changes do not restart the pulse. A new
        // winner is therefore drawn only after the previous result was hidden, which happens when
        // Begin sets Winner to null.
        if (result.Active != tells)
        {
            result.Active = tells;
            result.StopTweensBelow();
            if (tells)
            {
                ShowWinner(shown.Winner!.Value);
            }
        }
    }

    /// <summary>
    /// A null number hides the plate, and a null plate is skipped. Colours change only while bets
    /// are taken: 20 gives "fewer" and 10 gives "few", but 8 without betting stays "plenty".
    /// </summary>
    private void Write(Node? disc, int? left)
    {
        disc?.Active = left != null;
        if (left is { } number && disc != null)
        {
            disc.SetText($"{number}");
            disc.Get<Skin>().Drawing = Plate(!shown.Betting || number > 20 ? plenty : number > 10 ? fewer : few);
        }
    }

    private static Surface Plate(Fill colour, float line = 3) => new(colour, 99) { Line = Palette.LeafFrame, LineWidth = line };

    private static Fill ColourOf(int winner) => winner == 0 ? "#E8402F #A3131F #5E0A1C" : "#5C78E0 #2B3FA0 #141F66";

    private static string NameOf(int winner) => winner == 0 ? "TÀI" : "XỈU";

    private void Beat(int left)
    {
        // These conditions hold back only the sound; the number and the animations below run
        // regardless.
        if (Host.Lobby() is { BannerPlace: not null } && !Host.Panes.Minimised && !Host.Get<GameWindows>().AnyOpen && Host.Get<RequestSender>().Socket.IsConnected)
        {
            PlaySound("sl7_click", SoundChannel.Interface); // elsewhere it would pass for the player's own time
        }

        last.SetText($"{left}");
        // The 5 is the same limit as in Show, where the countdown starts.
        ring.Start(left, 5);
        last.ZoomTo(1.12f, LastBeat).Then(() => last.ZoomTo(1, LastBeat));
        (wave.Zoom, wave.Veil) = (1, 0);
        // The wave grows from the disc's radius of 39 to 65 while it fades out. Zoom and veil are
        // reset first, as the previous beat left them at their end values. At 0.6 seconds it is
        // over before the next number.
        wave.ZoomTo(65f / 39, Wave);
        wave.VeilTo(1, Wave);
    }

    private void ShowWinner(int winner)
    {
        bool big = winner == 0;
        plate.Drawing = Plate(ColourOf(winner), line: 4);
        rays.Colour = big ? Palette.Gold2 : SKColor.Parse("#A8C4FF");
        word.Text = NameOf(winner);
        // Only the fill and the outline change; the size and weight set in Make are kept.
        word.Style = (word.Style with { Fill = big ? Palette.GoldText : "#FFFFFF #E4EBFF #A9BCF6" }).Outlined(6, big ? "#5E0A1C" : "#141F66");
        result.Zoom = 1;
        // Loops without end between 1 and 1.2, so it runs until Show stops the tweens when the
        // result is hidden.
        result.ZoomTo(1.2f, OneBeat).With(loops: -1, backAndForth: true);
    }
}
