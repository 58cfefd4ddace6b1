using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Look.Sheet;

/// <summary>Every sound of the game by its place in the list, to be heard on each channel.</summary>
public sealed class SoundPage : Component
{
    public const string Scene = "SoundPage";

    private const int Columns = 5;

    private static readonly (SoundChannel Channel, string Title)[] channels =
    [
        (SoundChannel.Interface, "Nút bấm"), (SoundChannel.Effects, "Hiệu ứng"), (SoundChannel.Game, "Ván chơi"), (SoundChannel.Scenery, "Phong cảnh"), (SoundChannel.Music, "Nhạc nền"),
    ];

    private Node list = null!;
    private Label heard = null!;
    private SoundChannel channel;

    public static Node Make()
    {
        SoundPage page = new();
        Node volumes = Ui.Window("volumes", On(34, 60, 420, 830), "Kênh", null);
        for (int i = 0; i < channels.Length; i++)
        {
            (SoundChannel channel, string title) = channels[i];
            float top = 70 + 120 * i;
            volumes.Add(
                Ui.Text("title", Left(34, top + 22).Inside, title, Texts.Name),
                Ui.Switch($"heard {i}", In(314, top - 6, 72, 38), on: true, on => page.Host.Sounds.SetMuted(channel, !on)),
                Ui.Slider($"volume {i}", In(34, top + 44, 352, 36), 0, 1, channel == SoundChannel.Music ? 0.6f : 1, changed: value => page.Host.Sounds.SetVolume(channel, value)));
        }

        return new(Scene, All, page,
            new Node("sky", All, new Picture("places/river-night")),
            new Node("dim", All, new Shade(Palette.Dusk)),
            volumes.With(
                Ui.Text("l1", Left(34, 720).Inside, "Tạm dừng nhạc", Texts.Name),
                Ui.Switch("pause", In(314, 692, 72, 38), changed: pauses => page.Host.Sounds.MusicPauses = pauses),
                Ui.Text("heard", Left(34, 784, 352).Inside, "", Texts.Secondary).As(out page.heard)),
            Ui.Window("sounds", On(492, 60, 1180, 830), "Âm thanh", null,
                Ui.Tabs("channel", In(34, 50, 1112, 52), chosen => page.channel = channels[chosen].Channel, [.. channels.SkipLast(1).Select(static one => one.Title)]),
                Ui.Group("list", In(34, 122, 1112, 680)).As(out page.list)));
    }

    protected override void OnCreated()
    {
        IReadOnlyList<string> names = Host.Sounds.Names;
        for (int i = 0; i < names.Count; i++)
        {
            int place = i;
            list.Add(Ui.Button(names[i], In(i % Columns * 224, i / Columns * 84, 216, 64), $"{i}  {names[i]}", ButtonColour.Blue, () => Play(place), size: 18).Sounding(""));
        }
    }

    /// <summary>A tune takes the place of the one before; pressed again, it ends.</summary>
    private void Play(int place)
    {
        Sounds sounds = Host.Sounds;
        string name = sounds.Names[place];
        heard.Text = $"{place}: {name}";
        if (name.StartsWith("background", StringComparison.Ordinal))
        {
            sounds.PlayMusic(sounds.MusicName == name ? "" : name);
        }
        else
        {
            PlaySound(name, channel);
        }
    }
}
