/*
 * Registers the slot machine as a screen game and builds its placeholder screen. Add hands over
 * MakeNode as a method, so registering does not build any nodes. The screen takes its picture and
 * title from Info, which keeps them the same as in the registration.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.SlotMachine;

/// <summary>A slot machine that is not available yet. Its screen shows only a message and a button that leads back to the lobby.</summary>
public static class SlotMachineGame
{
    /// <summary>
    /// The ranking key differs from the game's own key, so one can't stand in for the other.
    /// </summary>
    public static readonly GameInfo Info = new("slotmachine", "Slot Machine", "tiles/slot-machine", "#FFC98A #D4662A #6A1E12")
    {
        Scene = "SlotMachineScene",
        RankingKey = "slotmachine3",
        RankingMenuPosition = 4,
        RoundPictureLayout = (1.7f, -0.05f),
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreenGame(Info, MakeNode);

    private static Node MakeNode()
    {
        // Kept in a variable because the back button needs it: its handler reads screen.Host only
        // when clicked.
        Node screen = new("slot machine", FillParent);
        // Picture, plate and text share the centre x = 853, half of the bar's width of 1706.
        return screen.With(
            Ui.Picture("sky", FillParent, "places/river-night"),
            new Node("dim", FillParent, new ColourFill(SKColor.Parse("#0A0F38").Fade(0.6f))),
            SoftLight.CreateOnCanvas(853, 445, 340),
            Ui.Picture("picture", OnCanvas(678, 250, 350, 390), Info.Picture),
            Ui.Surface("plate", OnCanvas(563, 684, 580, 60), new Surface(Palette.Ink.Fade(0.62f), 99) { Line = Palette.GoldLeaf }),
            Ui.Text("soon", Centre(853, 722), "Máy đang được lắp đặt, mời bạn quay lại sau.", TextStyles.Body),
            Ui.Surface("top", OnCanvas(0, 0, 1706, 88), new ScreenBar(),
                Ui.TitleBoard("title board", Info.Name),
                Ui.RoundButton("back", AroundPointOnCanvas(48, 43, 30), "back",
                    clicked: () => screen.Host.Scenes.Load(SceneNames.Lobby), shortcut: Key.Escape)));
    }
}
