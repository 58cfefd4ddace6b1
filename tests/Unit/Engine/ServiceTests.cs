using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;
using Korval.Common;
using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Engine;

public sealed class ServiceTests : IDisposable
{
    private readonly TestHost host = new();
    private readonly string folder = Directory.CreateTempSubdirectory("korval-test").FullName;

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData("https://korval.example/x", true)]
    [InlineData("http://korval.example", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("sms:123", false)]
    [InlineData("korval.example", false)]
    [InlineData(null, false)]
    public void Only_web_addresses_leave_the_program(string? address, bool opens) =>
        Assert.Equal(opens, host.Engine.Get<Browser>().Open(address));

    [Fact]
    public void An_amount_ends_on_its_exact_value_even_when_it_changes_on_the_way()
    {
        Node node = host.Show(Ui.Balance("gold", Box.InParent(100, 100, 300, 50), 1_000));
        CountUp count = node.FindAll<CountUp>().Single();
        count.Show(999_999_999_999);
        host.Advance(0.3);
        Assert.NotEqual("999,999,999,999", node.Get<Label>("amount").Text);
        count.Show(3_000_000_001);
        host.Advance(1);
        Assert.Equal("3,000,000,001", node.Get<Label>("amount").Text);
    }

    [Fact]
    public void Greater_results_silence_smaller_ones_and_music_steps_back()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        sounds.HasDevice = true;
        sounds.GetRule = static name => name switch
        {
            "win_1" => new(SoundKind.Result, 1),
            "win" => new(SoundKind.Result, 2),
            "big_win_3" => new(SoundKind.Result, 3, MusicReduction: 0.75f),
            _ => default,
        };
        sounds.PlayMusic("background");
        Voice line = sounds.Play(null, "win_1");
        host.Throws = false;
        Assert.True(sounds.Play(null, "no such sound").Done);
        Assert.Equal("No sound 'no such sound'.", Assert.Single(host.Faults).Message);
        SpinWait.SpinUntil(() => { host.Frame(); return sounds.Mixer.FindPlaying(voice => voice.Clip != null).Count == 2; }, 20_000);
        float[] buffer = new float[9600];
        sounds.Mixer.Fill(buffer);
        Assert.Contains(buffer, sample => Math.Abs(sample) > 0.001f);

        Voice big = sounds.Play(null, "big_win_3");
        SpinWait.SpinUntil(() => { host.Frame(); return big.Clip != null; }, 20_000);
        for (int i = 0; i < 4; i++)
        {
            sounds.Mixer.Fill(buffer);
        }

        Assert.True(line.Done && !big.Done);
        Assert.True(sounds.Play(null, "win").Done, "a smaller result waits for nobody");
        big.Stop(0);
        sounds.Mixer.Fill(buffer);
        Voice own = sounds.Play(null, "win_1");
        Assert.True(sounds.Play(null, "big_win_3", gain: 0.5f).Done && !own.IsStopping, "the luck of others is none of his results");
    }

    [Fact]
    public void A_file_that_is_torn_anywhere_gives_a_sound_or_none_but_no_empty_one()
    {
        byte[] whole = File.ReadAllBytes(Path.Combine(host.Engine.Options.AssetFolder, "sounds", "background.ogg"));
        int empty = 0;
        for (int length = 0; length < 12_000; length += 97)
        {
            try
            {
                empty += SoundClip.Read(new MemoryStream(whole[..length])).FrameCount == 0 ? 1 : 0;
            }
            catch (Exception fault) when (fault is IOException or InvalidDataException or ArgumentException)
            {
                // The game goes on without it.
            }
        }

        Assert.Equal(0, empty);
    }

    [Fact]
    public void A_tune_is_read_when_the_music_is_switched_on()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        sounds.HasDevice = true;
        sounds.SetMuted(SoundChannel.Music, true);
        sounds.PlayMusic("background");
        Assert.Empty(sounds.Mixer.FindPlaying(static _ => true));
        sounds.SetMuted(SoundChannel.Music, false);
        sounds.SetMuted(SoundChannel.Music, false);
        Voice tune = Assert.Single(sounds.Mixer.FindPlaying(static _ => true));
        Assert.True(SpinWait.SpinUntil(() => { host.Frame(); return tune.Clip is { Seconds: > 10 }; }, 60_000));

        float[] buffer = new float[2 * Mixer.SampleRate], fade = new float[2 * Mixer.SampleRate / 50];
        sounds.Mixer.Fill(buffer);
        foreach (Action<bool> silence in (Action<bool>[])[pauses => sounds.IsMusicPaused = pauses, off => sounds.SetMuted(SoundChannel.Music, off)])
        {
            silence(true);
            host.Engine.Panes.IsWindowMinimised = false; // as the window says in each frame
            sounds.Mixer.Fill(fade);
            Assert.Contains(fade[^400..], static sample => sample != 0); // it breaks off nowhere
            double before = tune.Position;
            sounds.Mixer.Fill(buffer);
            Assert.DoesNotContain(buffer, static sample => sample != 0);
            Assert.Equal(sounds.IsMusicPaused, tune.Position == before);
            silence(false);
            sounds.Mixer.Fill(buffer);
            Assert.Contains(buffer, static sample => sample != 0);
        }

        host.Engine.Panes.IsWindowMinimised = true;
        Assert.True(sounds.IsMusicPaused);
    }

    [Fact]
    public async Task A_card_is_heard_at_once_and_each_time_a_little_different()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        _ = new SoundManager(host.Engine);
        sounds.HasDevice = true;
        await sounds.LoadingTask;
        List<int> lengths = [];
        for (int i = 0; i < 8; i++)
        {
            host.Advance(0.2);
            Voice card = sounds.Play(null, "card_drop");
            Assert.NotNull(card.Clip);
            int length = 0;
            for (float[] buffer = new float[2]; !card.Done; length++)
            {
                sounds.Mixer.Fill(buffer);
            }

            lengths.Add(length);
        }

        Assert.InRange(lengths.Max() / (double)lengths.Min(), 1.005, 1.065);
    }

    [Fact]
    public async Task A_sound_ends_with_its_window_or_its_screen_but_not_the_click_that_closes_it()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        SceneManager scenes = host.Engine.Scenes;
        sounds.HasDevice = true;
        await sounds.LoadingTask;
        Node window = new("window", Box.InParent(100, 100, 400, 300), new Pane(), new ColourFill(SKColors.Navy));
        window.Add(new Node("close", Box.InParent(0, 0, 60, 60), new Button { Clicked = () => window.Active = false }));
        scenes.Add("game", () => new("game", Box.FillParent, new ColourFill(SKColors.Black), window));
        scenes.Add("lobby", static () => new("lobby", Box.FillParent));
        scenes.Load("game");
        host.Frame();
        Voice shaking = window.Get<ColourFill>().PlaySound("taxiu_shake"), blow = scenes.Current!.Get<ColourFill>().PlaySound("big_win_3");
        Hear(0.1);
        host.Click("window/close");
        Hear(0.04);
        Assert.Equal(["big_win_3", "button_click"], sounds.Mixer.FindPlaying(static voice => !voice.IsStopping).Select(static voice => voice.Name));
        Assert.True(shaking.Done);

        scenes.Load("lobby");
        host.Frame();
        Hear(0.2);
        Assert.False(blow.Done);
        Hear(0.15);
        Assert.True(blow.Done);

        void Hear(double seconds) => sounds.Mixer.Fill(new float[2 * (int)(seconds * Mixer.SampleRate)]);
    }

    [Fact]
    public void A_tune_begins_with_the_first_device_that_can_play_it()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        sounds.PlayMusic("background");
        Assert.Empty(sounds.Mixer.FindPlaying(static _ => true));
        sounds.HasDevice = true;
        Assert.Single(sounds.Mixer.FindPlaying(static _ => true));
    }

    [Fact]
    public void A_tune_goes_on_where_it_was_left()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        sounds.HasDevice = true;
        sounds.PlayMusic("background");
        Voice Tune() => sounds.Mixer.FindPlaying(static voice => !voice.IsStopping).Single();
        Voice first = Tune();
        Assert.True(SpinWait.SpinUntil(() => { host.Frame(); return first.Clip != null; }, 60_000));
        sounds.Mixer.Fill(new float[Mixer.SampleRate * 2 * 3]);
        sounds.PlayMusic("");
        sounds.PlayMusic("background");
        host.Frame();
        Assert.True(Tune().Clip != null, "It is read anew, and silent until then.");
        Assert.Equal(3, Tune().Position / Mixer.SampleRate, 0.01);
    }

    [Fact]
    public async Task A_sound_that_goes_round_ends_when_it_is_stopped_whatever_the_device_does()
    {
        Mixer mixer = new();
        using CancellationTokenSource end = new();
        Task device = Task.Run(() =>
        {
            float[] buffer = new float[16];
            while (!end.IsCancellationRequested)
            {
                mixer.Fill(buffer);
            }
        });
        for (int i = 0; i < 50; i++)
        {
            Voice voice = new(mixer) { Loops = true, Clip = new(new short[64], 1, Mixer.SampleRate) };
            mixer.Add(voice);
            voice.FadeTo(0.5f, 0.001);
            SpinWait.SpinUntil(() => voice.Gain < 0.52f); // stopped just as the device ends a fade
            voice.Stop(0.001);
            Assert.True(SpinWait.SpinUntil(() => voice.Done, 20_000), $"Sound {i} goes on for ever.");
        }

        await end.CancelAsync();
        await device;
    }

    private string[] Pictures
    {
        get
        {
            string folder = Path.Combine(host.Engine.Options.AssetFolder, "pictures");
            return [.. Directory.GetFiles(folder, "*.svg", SearchOption.AllDirectories).Select(path => Path.GetRelativePath(folder, path)[..^4].Replace('\\', '/'))];
        }
    }

    [Fact]
    public void Every_picture_of_the_game_can_be_drawn()
    {
        Assert.True(Pictures.Length > 500);
        Parallel.ForEach(Pictures, name => Assert.True(host.Engine.Pictures.Art.Load(name) is { Bounds.Width: > 0 }, name));
    }

    /// <summary>Also those that no test draws. Of a name that is put together its beginning counts.</summary>
    [Fact]
    public void Every_picture_that_the_code_names_is_there()
    {
        HashSet<string> pictures = [.. Pictures], folders = [.. pictures.Select(static name => name.Split('/')[0])];
        string[] named =
        [
            .. Directory.GetFiles(AppContext.BaseDirectory, "Korval*.dll").Where(static file => !file.EndsWith("Tests.dll", StringComparison.Ordinal))
                .SelectMany(TextsIn).Where(text => text.Contains('/') && folders.Contains(text.Split('/')[0])),
        ];
        Assert.True(named.Length > 300);
        string[] missing = [.. named.Where(text => !pictures.Contains(text) && !(text[^1] is '/' or '-' && pictures.Any(name => name.StartsWith(text, StringComparison.Ordinal))))];
        Assert.True(missing.Length == 0, $"No picture: {string.Join(", ", missing)}");
    }

    private static IEnumerable<string> TextsIn(string assembly)
    {
        using PEReader file = new(File.OpenRead(assembly));
        MetadataReader code = file.GetMetadataReader();
        for (UserStringHandle text = MetadataTokens.UserStringHandle(1); !text.IsNil; text = code.GetNextHandle(text))
        {
            yield return code.GetUserString(text);
        }
    }
}
