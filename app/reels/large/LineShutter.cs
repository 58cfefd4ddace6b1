/*
 * Builds the window in which the player picks pay lines, and runs it as a blind that slides inside
 * a clipped window over the reels. Make wires Open and Close into game.Lines, the scrim and the
 * buttons. Open remembers the machine's place among its siblings and brings it in front of the
 * scrim. Close only starts the way back: once the blind has gone, the node is deactivated, which
 * leads to OnDisable, where scrim, ornaments and place are restored.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Reels;

/// <summary>
/// Chooses the lines: a shutter falls in front of the reels, and all but the machine goes dark. The marks beside it follow
/// each choice.
/// </summary>
internal sealed class LineShutter : Component
{
    private const double Falls = 0.1;
    private const float Height = 548;

    private readonly SlotGame game;
    private Node machine = null!, over = null!, scrim = null!, blind = null!;
    private int place;

    private LineShutter(SlotGame game) => this.game = game;

    /// <summary>Its part of the machine.</summary>
    /// <param name="over">Ornaments that would lie over it.</param>
    /// <param name="scrim">Stands beside the machine.</param>
    public static Node Make(SlotGame game, SlotRoom room, Node machine, Node over, Node scrim)
    {
        LineShutter shutter = new(game) { machine = machine, over = over, scrim = scrim };
        game.Lines = new(shutter.Open, shutter.Close, "machine/lines/all");
        // In a room that saves lines, the choice reaches the stake through Save. In other rooms
        // there is no save button, so the chooser works at once and the end button just closes.
        LineChooser chooser = new(game.Stake, PayLines.Cells) { AtOnce = !room.SavesLines };
        scrim.Get<Cover>().Clicked = shutter.Close;
        return new Node("lines", All, shutter, new Pane(),
            new Node("window", On(359, 179, 988, Height), new Clip(16), new Cover(),
                Ui.Surface("blind", In(0, 0, 988, Height), room.Shutter, chooser).With(
                    chooser.Tiles(new(In(9, 27, 186, 98), new(196, 108), Across: 5)
                    {
                        Number = Mid(32, 56),
                        NumberSize = 24,
                        Board = new(60.5f, 13.5f),
                        Cell = (19, 24),
                        Colour = room.Lines.Light,
                        Thickness = 7,
                        Edge = (SKColor.Parse("#0C1238"), 2),
                    })).With(
                    Quick("all", "Tất cả", 9, LineChooser.All), Quick("odd", "Lẻ", 107, LineChooser.Odd), Quick("even", "Chẵn", 205, LineChooser.Even), Quick("none", "Bỏ hết", 303, LineChooser.None),
                    chooser.Total(In(401, 463, 382, 64)),
                    Ui.Group("ends", All).With(Ends())).As(out shutter.blind)),
            Ui.Surface("plaque", On(708, 126, 290, 64), new Plaque(), new Node("title", All, new Label("Chọn dòng", Texts.WindowTitle)))).Hidden();

        Node[] Ends() => room.SavesLines
            ? [Ui.Button("cancel", In(793, 463, 88, 60), "Hủy", ButtonColour.Blue, shutter.Close, size: 20, shortcut: Key.Escape), Ui.Button("save", In(891, 463, 88, 60), "Lưu", clicked: Save, size: 20)]
            : [Ui.Button("done", In(793, 463, 186, 60), "Xong", clicked: shutter.Close, shortcut: Key.Escape)];

        void Save()
        {
            // The stake must have the choice first, because Close reads the stake's lines to
            // decide on the hint.
            game.Stake.Choose(chooser.Chosen);
            shutter.Close();
        }

        Node Quick(string name, string text, float x, Func<int, bool> takes) =>
            Ui.Button(name, In(x, 463, 88, 60), text, ButtonColour.Blue, () => chooser.Choose(takes), size: 18);
    }

    public void Open()
    {
        // The node stays active until the blind has finished moving away, so a call during closing
        // is ignored too. Going on would overwrite place with the machine's front position.
        if (Node.Active)
        {
            return;
        }

        place = machine.Index;
        scrim.Active = true;
        scrim.ToFront();
        machine.ToFront();
        scrim.VeilTo(0, Motion.Scrim);
        Node.Active = true;
        over.Active = false;
        // The blind starts one window height, 548, away, where the clip hides it, and then moves
        // to its own place.
        blind.Lift = new(0, Height);
        blind.LiftTo(default, Falls);
    }

    public void Close()
    {
        // An empty choice only brings up the hint; the shutter closes all the same.
        if (game.Stake.Lines.Count == 0)
        {
            game.Say("Chọn ít nhất một dòng", Toast.Hint);
        }

        scrim.VeilTo(1, Motion.Scrim);
        blind.LiftTo(new(0, Height), Falls).Then(() => Node.Active = false);
    }

    protected override void OnDisable()
    {
        scrim.Active = false;
        over.Active = true;
        machine.Index = place;
    }
}
