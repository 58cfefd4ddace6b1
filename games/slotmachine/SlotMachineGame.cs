using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.SlotMachine;

/// <summary>The slot machine has not been delivered yet: its screen says so and leads back.</summary>
public static class SlotMachineGame
{
    public static readonly GameInfo Info = new("slotmachine", "Slot Machine", "tiles/slot-machine", "#FFC98A #D4662A #6A1E12")
    {
        Scene = "SlotMachineScene",
        RankingKey = "slotmachine3",
        RankingPlace = 4,
        Round = (1.7f, -0.05f),
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreen(Info, Make);

    private static Node Make()
    {
        Node screen = new("slot machine", All);
        return screen.With(
            Ui.Picture("sky", All, "places/river-night"),
            new Node("dim", All, new Shade(SKColor.Parse("#0A0F38").Fade(0.6f))),
            SoftLight.On(853, 445, 340),
            Ui.Picture("picture", On(678, 250, 350, 390), Info.Picture),
            Ui.Surface("plate", On(563, 684, 580, 60), new Surface(Palette.Ink.Fade(0.62f), 99) { Line = Palette.Leaf }),
            Ui.Text("soon", Mid(853, 722), "Máy đang được lắp đặt, mời bạn quay lại sau.", Texts.Body),
            Ui.Surface("top", On(0, 0, 1706, 88), new Strip(),
                Ui.TitleBoard("title board", Info.Name),
                Ui.RoundButton("back", OnDisc(48, 43, 30), "back", clicked: () => screen.Host.Scenes.Load(SceneNames.Lobby), shortcut: Key.Escape)));
    }
}
