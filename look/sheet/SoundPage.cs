/*
 * Builds a page for trying out the game's sounds, with volume controls on the left and a button
 * for each sound on the right. MakeNode creates the component first and lets the control callbacks
 * capture it, so Host is read when a control is used and not during building. The sound buttons
 * follow in OnCreated, because their names come from Host. A click then goes through Play, which
 * treats music and other sounds differently.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Look.Sheet;

/// <summary>Lists all sounds of the game with their numbers. A click plays a sound on the selected channel.</summary>
public sealed class SoundPage : Component
{
    public const string Scene = "SoundPage";

    private const int ColumnCount = 5;

    /// <summary>
    /// The order matters: a tab index is used directly as an index into this array. Music must stay
    /// last, because the tabs leave out the last entry.
    /// </summary>
    private static readonly (SoundChannel Channel, string Title)[] channels =
    [
        (SoundChannel.Interface, "Nút bấm"),
        (SoundChannel.Effects, "Hiệu ứng"),
        (SoundChannel.Game, "Ván chơi"),
        (SoundChannel.Ambience, "Phong cảnh"),
        (SoundChannel.Music, "Nhạc nền"),
    ];

    private Node soundButtons = null!;
    private Label lastPlayedLabel = null!;
    /// <summary>
    /// Set by the channel tabs. Music does not use it.
    /// </summary>
    private SoundChannel selectedChannel;

    public static Node MakeNode()
    {
        SoundPage page = new();
        Node volumes = Ui.Window("volumes", OnCanvas(34, 60, 420, 830), "Kênh", null);
        for (int i = 0; i < channels.Length; i++)
        {
            (SoundChannel channel, string title) = channels[i];
            // Gives 70, 190, 310, 430 and 550. The last slider ends at 550 + 44 + 36 = 630, above
            // the pause switch at 692.
            float top = 70 + 120 * i;
            // The switch says whether the channel is heard, so its value is reversed for SetMuted.
            volumes.Add(
                Ui.Text("title", Left(34, top + 22).InParent, title, TextStyles.Name),
                Ui.Switch($"heard {i}", InParent(314, top - 6, 72, 38), isOn: true, isOn => page.Host.Sounds.SetMuted(channel, !isOn)),
                Ui.Slider($"volume {i}", InParent(34, top + 44, 352, 36), 0, 1, channel == SoundChannel.Music ? 0.6f : 1,
                    changed: value => page.Host.Sounds.SetVolume(channel, value)));
        }

        return new(Scene, FillParent, page,
            new Node("sky", FillParent, new Picture("places/river-night")),
            new Node("dim", FillParent, new ColourFill(Palette.Dusk)),
            volumes.With(
                Ui.Text("l1", Left(34, 720).InParent, "Tạm dừng nhạc", TextStyles.Name),
                Ui.Switch("pause", InParent(314, 692, 72, 38), changed: isPaused => page.Host.Sounds.Mixer.IsMusicPaused = isPaused),
                Ui.Text("heard", Left(34, 784, 352).InParent, "", TextStyles.Secondary).AssignTo(out page.lastPlayedLabel)),
            Ui.Window("sounds", OnCanvas(492, 60, 1180, 830), "Âm thanh", null,
                Ui.Tabs("channel", InParent(34, 50, 1112, 52), index => page.selectedChannel = channels[index].Channel,
                    [.. channels.SkipLast(1).Select(static entry => entry.Title)]),
                Ui.Group("list", InParent(34, 122, 1112, 680)).AssignTo(out page.soundButtons)));
    }

    protected override void OnCreated()
    {
        IReadOnlyList<string> names = Host.Sounds.Names;
        for (int i = 0; i < names.Count; i++)
        {
            // Each callback needs its own copy. The loop variable is shared, so every button would
            // otherwise use its final value, which is past the end of the list.
            int index = i;
            // Fills the rows from left to right: sound 7 is in column 2 of row 1, at (448, 84).
            // Five columns take 4 * 224 + 216 = 1112, the exact width of the list.
            Box box = InParent(i % ColumnCount * 224, i / ColumnCount * 84, 216, 64);
            Node button = Ui.Button(names[i], box, $"{i}  {names[i]}", ButtonColour.Blue, () => Play(index), fontSize: 18);
            soundButtons.Add(button.WithClickSound(""));
        }
    }

    /// <summary>Plays a sound. Music replaces the current music, or stops if it is already playing.</summary>
    private void Play(int index)
    {
        SoundPlayer sounds = Host.Sounds;
        string name = sounds.Names[index];
        lastPlayedLabel.Text = $"{index}: {name}";
        // The name alone decides what counts as music. The comparison is case-sensitive and does
        // not depend on the culture.
        if (name.StartsWith("background", StringComparison.Ordinal))
        {
            sounds.PlayMusic(sounds.MusicName == name ? "" : name);
        }
        else
        {
            PlaySound(name, selectedChannel);
        }
    }
}
