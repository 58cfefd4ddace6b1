/*
 * Builds the node tree of the wheel: a scrim, a ring with one button per entry of the games table,
 * and a close button in the middle. Make attaches the MiniGameLauncher component, which finds
 * these nodes by name and uses Games to pair each key with its button. The key of an entry is
 * therefore also the name of its node, and must be unique.
 */
using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Boot.Overlays;

internal static class MiniGameLauncherLook
{
    /// <summary>Where the button floats while the wheel is closed, y upward, and how small it is there.</summary>
    public static readonly Vector2 ButtonAtEdge = new(1639, Host.CanvasHeight - 438);
    /// <summary>
    /// The button is 158 across at full size (radius 79 in Make), so this scale of about 0.62 draws
    /// it 98 across.
    /// </summary>
    public const float SizeAtEdge = 98f / 158;

    public static readonly Vector2 Centre = new(853, 480);

    /// <summary>
    /// Middle is the radius of the ring and therefore also the X and Y of its centre in its own
    /// coordinates.
    /// </summary>
    private const float Middle = 360, Radius = 238;

    private static readonly (string Key, string Picture, string Name)[] games =
    [
        (MiniGames.TaiXiu, "big-small", "Tài Xỉu"), (MiniGames.Feast, "gourd-crab", "Bầu Cua"), (MiniGames.MiniPoker, "mini-poker", "Mini Poker"),
        (MiniGames.UpDown, "high-low", "Cao Thấp"), (MiniGames.LuckyWheel, "wheel", "Vòng quay"), (MiniGames.EggBreak, "egg", "Đập trứng"),
        (MiniGames.ZombieSlot, "fruits", "Hoa quả"), (MiniGames.SlotOneLine, "war", "War"), (MiniGames.Game3X3, "chess", "Auto Chess"),
    ];

    public static Node Make()
    {
        Node ring = Ui.Picture("ring", OnDisc(853, 480, Middle), "launcher/games");
        // Spaces the games evenly, clockwise from the top. With nine games the step is 40 degrees:
        // game 0 lands at (360, 122), game 1 at about (513, 178).
        for (int i = 0; i < games.Length; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.Tau / games.Length);
            ring.Add(Game(games[i].Key, games[i].Picture, games[i].Name, Middle + Radius * sin, Middle - Radius * cos));
        }

        Node close = Ui.Pressable("close", OnDisc(853, 480, 79), null, new PressLook { PressedScale = 0.95f },
            Ui.Picture("light", InDisc(79, 79, 100), "launcher/ring"),
            Ui.Picture("picture", All, "launcher/button-open"));
        close.Get<Button>().Shortcut = Key.Escape;
        return new Node("mini games", All,
            new Node("scrim", All, new Shade(Palette.Scrim), new Cover()).Faded(0),
            ring,
            close).Hidden().With(new MiniGameLauncher());
    }

    private static Node Game(string key, string picture, string name, float x, float y) =>
        Ui.Pressable(key, InDisc(x, y - 8, 73), null, new PressLook { Rise = 4 },
            Ui.Picture("picture", All, "launcher/game-" + picture),
            Ui.Surface("plate", In(73 - 56, 73 + 8 + 45, 112, 34), new Surface(SKColor.Parse("#10174A"), 17) { Line = Palette.Leaf },
                new Plate(),
                new Node("name", All, new Label(name, new(19, Weight.ExtraBold, Palette.Cream)) { Maximum = 200 })));

    public static IEnumerable<(string Key, Node Game)> Games(Node launcher) => games.Select(game => (game.Key, launcher.Find(game.Key)!));

    /// <summary>A little wider than its name.</summary>
    private sealed class Plate : Component
    {
        /// <summary>
        /// A name 120 wide gets a plate of 150; names up to 82 wide keep the minimum of 112.
        /// </summary>
        protected override void OnStart() => Node.Width = Math.Max(112, Node.Get<Label>("name").PreferredWidth + 30);
    }
}
