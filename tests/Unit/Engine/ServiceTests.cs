/*
 * Checks the services around the engine: opening addresses, animated amounts, sounds, and the
 * completeness of the picture files. Most sound tests set HasDevice and call Mixer.Fill
 * themselves, so playback advances just by the samples they request, while RunFrame and Advance
 * move the game's own time. Clips load in the background, so these tests wait for a clip or for
 * LoadingTask before they listen. The last two tests compare the picture files with the loader and
 * with the string literals in the built assemblies.
 */
using System.Diagnostics;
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
    public void Only_http_and_https_addresses_open_in_the_browser(string? address, bool opens) =>
        Assert.Equal(opens, host.Engine.Get<Browser>().Open(address));

    [Fact]
    public void An_amount_animation_ends_on_the_latest_value()
    {
        Node node = host.Show(Ui.Balance("gold", Box.InParent(100, 100, 300, 50), 1_000));
        CountUp count = node.FindAll<CountUp>().Single();
        count.Show(999_999_999_999);
        host.Advance(0.3);
        // The first animation must still be running here, otherwise the next call would not test a
        // change of target.
        Assert.NotEqual("999,999,999,999", node.Get<Label>("amount").Text);
        // This target lies below the first one and above the largest int, 2,147,483,647, so an
        // overflow or rounding on the way would show in the text.
        count.Show(3_000_000_001);
        host.Advance(1);
        Assert.Equal("3,000,000,001", node.Get<Label>("amount").Text);
    }

    [Fact]
    public void The_sound_of_a_big_win_replaces_that_of_a_small_win()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        sounds.HasDevice = true;
        // The second argument ranks results against each other: 1 gives way to 3, and 2 is skipped
        // while 3 plays. Names outside this list get the default rule.
        sounds.GetRule = static name => name switch
        {
            "win_1" => new(SoundKind.Result, 1),
            "win" => new(SoundKind.Result, 2),
            "big_win_3" => new(SoundKind.Result, 3, MusicReduction: 0.75f),
            _ => default,
        };
        sounds.PlayMusic("background");
        Voice smallWin = sounds.Play(null, "win_1");
        // The unknown name below reports an error on purpose, which should be collected here and
        // not thrown.
        host.ThrowsErrors = false;
        // Play returns a voice even when nothing will be heard; Done is then true at once. The
        // checks for skipped sounds below rely on this too.
        Assert.True(sounds.Play(null, "no such sound").Done);
        Assert.Equal("The sound 'no such sound' does not exist.", Assert.Single(host.Errors).Message);
        // Waits for the clips of the music and of the small win, running frames meanwhile.
        SpinWait.SpinUntil(() => { host.RunFrame(); return sounds.Mixer.FindPlaying(voice => voice.Clip != null).Count == 2; }, 20_000);
        float[] buffer = new float[9600];
        sounds.Mixer.Fill(buffer);
        Assert.Contains(buffer, sample => Math.Abs(sample) > 0.001f);

        Voice bigWin = sounds.Play(null, "big_win_3");
        SpinWait.SpinUntil(() => { host.RunFrame(); return bigWin.Clip != null; }, 20_000);
        // Mixes on for a while, so that the small win can fade out and end.
        for (int i = 0; i < 4; i++)
        {
            sounds.Mixer.Fill(buffer);
        }

        Assert.True(smallWin.Done && !bigWin.Done);
        Assert.True(sounds.Play(null, "win").Done, "the smaller win sound is skipped while a bigger one plays");
        bigWin.Stop(0);
        // Mixes once after stopping, so that the big win has ended and no longer outranks the
        // small win played next.
        sounds.Mixer.Fill(buffer);
        host.Advance(0.2); // a sound that is repeated too soon is skipped
        Voice secondSmallWin = sounds.Play(null, "win_1");
        Assert.True(sounds.Play(null, "big_win_3", gain: 0.5f).Done && secondSmallWin is { IsStopping: false, Done: false }, "a quiet sound for another player does not replace the player's own");
    }

    [Fact]
    public void A_truncated_sound_file_is_never_loaded_as_an_empty_sound()
    {
        byte[] completeFile = File.ReadAllBytes(Path.Combine(host.Engine.Options.AssetFolder, "sounds", "background.ogg"));
        int emptyCount = 0;
        // Tries 124 lengths, from 0 to 11,931 bytes. Each must either fail with one of the
        // exceptions caught below or give a clip with samples; a different exception fails the
        // test.
        for (int length = 0; length < 12_000; length += 97)
        {
            try
            {
                emptyCount += SoundClip.Read(new MemoryStream(completeFile[..length])).SamplesPerChannel == 0 ? 1 : 0;
            }
            catch (Exception fault) when (fault is IOException or InvalidDataException or ArgumentException)
            {
                // The game continues without this sound.
            }
        }

        Assert.Equal(0, emptyCount);
    }

    [Fact]
    public void Music_fades_out_when_it_is_muted_or_paused()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        sounds.HasDevice = true;
        sounds.SetMuted(SoundChannel.Music, true);
        sounds.PlayMusic("background");
        Assert.Empty(sounds.Mixer.FindPlaying(static _ => true));
        sounds.SetMuted(SoundChannel.Music, false);
        // Unmuting a second time must not start the music again, which Assert.Single on the next
        // line would reveal.
        sounds.SetMuted(SoundChannel.Music, false);
        Voice music = Assert.Single(sounds.Mixer.FindPlaying(static _ => true));
        // The loop below plays about 5 seconds of music, so a clip of more than 10 cannot run out
        // and be mistaken for silence.
        Assert.True(SpinWait.SpinUntil(() => { host.RunFrame(); return music.Clip is { Seconds: > 10 }; }, 60_000));

        // The samples are stereo: the first buffer holds one second, the second 1/50 of a second,
        // which is 20 ms.
        float[] buffer = new float[2 * Mixer.SampleRate], fadeBuffer = new float[2 * Mixer.SampleRate / 50];
        sounds.Mixer.Fill(buffer);
        foreach (Action<bool> setSilent in (Action<bool>[])[isPaused => sounds.Mixer.IsMusicPaused = isPaused, isMuted => sounds.SetMuted(SoundChannel.Music, isMuted)])
        {
            setSilent(true);
            host.Engine.IsWindowMinimised = false; // the window sets this in each frame, which must not resume the music
            sounds.Mixer.Fill(fadeBuffer);
            // The last 400 values are the final 200 stereo samples of the 20 ms, so the fade must
            // reach nearly to their end. It must also be over by then, because the whole next
            // second has to be silent.
            Assert.Contains(fadeBuffer[^400..], static sample => sample != 0); // the music fades out instead of stopping abruptly
            double positionBefore = music.SamplePosition;
            sounds.Mixer.Fill(buffer);
            Assert.DoesNotContain(buffer, static sample => sample != 0);
            // Paused music keeps its position, whereas muted music plays on silently.
            Assert.Equal(sounds.Mixer.IsMusicPaused, music.SamplePosition == positionBefore);
            setSilent(false);
            sounds.Mixer.Fill(buffer);
            Assert.Contains(buffer, static sample => sample != 0);
        }

        host.Engine.IsWindowMinimised = true;
        Assert.True(sounds.Mixer.IsMusicPaused);
    }

    [Fact]
    public async Task Repeated_card_sounds_differ_slightly_in_length()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        // The instance is not kept; the test needs only what its constructor sets up on the
        // engine.
        _ = new SoundManager(host.Engine);
        sounds.HasDevice = true;
        await sounds.LoadingTask;
        List<int> lengths = [];
        for (int i = 0; i < 8; i++)
        {
            // Leaves enough game time between the sounds, since one repeated too soon would be
            // skipped.
            host.Advance(0.2);
            Voice card = sounds.Play(null, "card_drop");
            Assert.NotNull(card.Clip);
            int length = 0;
            // The buffer holds one stereo sample, so length counts samples exactly and is not
            // rounded to a larger block.
            for (float[] buffer = new float[2]; !card.Done; length++)
            {
                sounds.Mixer.Fill(buffer);
            }

            lengths.Add(length);
        }

        // The lower bound proves that the lengths vary at all, the upper one that the variation
        // stays slight. The cast avoids an integer division, which would give 1.
        Assert.InRange(lengths.Max() / (double)lengths.Min(), 1.005, 1.065);
    }

    [Fact]
    public async Task A_sound_stops_when_its_window_or_screen_closes()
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
        host.RunFrame();
        // Each sound belongs to the component that plays it, one in the window and one on the
        // screen, so each should end with its owner.
        Voice windowSound = window.Get<ColourFill>().PlaySound("taxiu_shake"), screenSound = scenes.Current!.Get<ColourFill>().PlaySound("big_win_3");
        AdvanceSound(0.1);
        host.Click("window/close");
        AdvanceSound(0.04);
        // After 0.04 seconds the window's sound has gone. The screen's sound plays on, together
        // with the click of the button.
        Assert.Equal(["big_win_3", "button_click"], sounds.Mixer.FindPlaying(static voice => !voice.IsStopping).Select(static voice => voice.Name));
        Assert.True(windowSound.Done);

        scenes.Load("lobby");
        host.RunFrame();
        AdvanceSound(0.2);
        // The screen's sound fades out instead of stopping: it still plays after 0.2 seconds and
        // has ended after 0.2 + 0.15 = 0.35.
        Assert.False(screenSound.Done);
        AdvanceSound(0.15);
        Assert.True(screenSound.Done);

        // Advances the mixer alone, not the game's time. The factor 2 covers both stereo channels
        // and keeps the number of values even.
        void AdvanceSound(double seconds) => sounds.Mixer.Fill(new float[2 * (int)(seconds * Mixer.SampleRate)]);
    }

    [Fact]
    public void Music_starts_when_a_sound_device_becomes_available()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        // The request must be remembered while there is no device, because nothing asks for the
        // music again later.
        sounds.PlayMusic("background");
        Assert.Empty(sounds.Mixer.FindPlaying(static _ => true));
        sounds.HasDevice = true;
        Assert.Single(sounds.Mixer.FindPlaying(static _ => true));
    }

    [Fact]
    public void Restarted_music_continues_at_its_last_position()
    {
        SoundPlayer sounds = host.Engine.Sounds;
        sounds.HasDevice = true;
        sounds.PlayMusic("background");
        // Skips a voice that is still fading out, so that after the restart the new voice is found
        // and not the old one.
        Voice FindMusic() => sounds.Mixer.FindPlaying(static voice => !voice.IsStopping).Single();
        Voice first = FindMusic();
        Assert.True(SpinWait.SpinUntil(() => { host.RunFrame(); return first.Clip != null; }, 60_000));
        sounds.Mixer.Fill(new float[Mixer.SampleRate * 2 * 3]);
        sounds.PlayMusic("");
        sounds.PlayMusic("background");
        // A single frame without any waiting has to be enough, which shows that the loaded clip is
        // used again.
        host.RunFrame();
        Assert.True(FindMusic().Clip != null, "The music is not loaded again.");
        Assert.Equal(3, FindMusic().SamplePosition / Mixer.SampleRate, 0.01);
    }

    [Fact]
    public async Task A_looping_sound_can_be_stopped_at_the_end_of_a_fade()
    {
        Mixer mixer = new();
        using CancellationTokenSource cancellation = new();
        // Stands in for a sound device that requests samples on another thread. Blocks of 8 stereo
        // samples let the mixer react at many different moments of a fade.
        Task device = Task.Run(() =>
        {
            float[] buffer = new float[16];
            while (!cancellation.IsCancellationRequested)
            {
                mixer.Fill(buffer);
            }
        });
        // The outcome depends on how the two threads happen to meet, so the attempt is repeated
        // many times.
        for (int i = 0; i < 300; i++)
        {
            Voice voice = new() { Loops = true };
            voice.SetClip(new(new short[64], 1, Mixer.SampleRate));
            mixer.Add(voice);
            voice.FadeTo(0.5f, 0.001);
            // Waits until the gain has almost reached its target of 0.5, so that Stop arrives
            // while the mixer is ending the fade. Since the clip loops, a voice whose stop got
            // lost would never be done.
            Assert.True(WaitWithoutSleeping(() => voice.Gain < 0.52f), $"Sound {i} never fades.");
            voice.Stop(0.001); // just as the device ends the fade
            Assert.True(WaitWithoutSleeping(() => voice.Done), $"Sound {i} never ends.");
        }

        await cancellation.CancelAsync();
        // Waits for the loop to end before the cancellation source is disposed, and passes on any
        // exception from Fill.
        await device;

        // SpinWait.SpinUntil sleeps for a millisecond at a time, and would miss the end of nearly every fade.
        static bool WaitWithoutSleeping(Func<bool> condition)
        {
            SpinWait wait = default;
            for (Stopwatch stopwatch = Stopwatch.StartNew(); !condition() && stopwatch.Elapsed.TotalSeconds < 20;)
            {
                // A threshold of -1 keeps SpinWait from sleeping for a millisecond.
                wait.SpinOnce(sleep1Threshold: -1);
            }

            return condition();
        }
    }

    private string[] PictureNames
    {
        get
        {
            string folder = Path.Combine(host.Engine.Options.AssetFolder, "pictures");
            // Turns a path into the name used in code: effects\coin-1.svg becomes effects/coin-1.
            // The 4 characters cut off are the extension.
            return [.. Directory.GetFiles(folder, "*.svg", SearchOption.AllDirectories).Select(path => Path.GetRelativePath(folder, path)[..^4].Replace('\\', '/'))];
        }
    }

    [Fact]
    public void Every_picture_file_can_be_loaded()
    {
        // Without this check an empty or wrong folder would pass, because the loop would have
        // nothing to test.
        Assert.True(PictureNames.Length > 500);
        Parallel.ForEach(PictureNames, name => Assert.True(host.Engine.Pictures.Art.Load(name) is { Bounds.Width: > 0 }, name));
    }

    /// <summary>Also finds missing pictures that no test draws. If the code composes a name, only its beginning is checked.</summary>
    [Fact]
    public void Every_picture_name_in_the_code_has_a_file()
    {
        // The first part of each name tells picture names apart from other literals with a slash:
        // for effects/coin-1 it is effects.
        HashSet<string> pictures = [.. PictureNames], folders = [.. pictures.Select(static name => name.Split('/')[0])];
        string[] referencedNames =
        [
            .. Directory.GetFiles(AppContext.BaseDirectory, "Korval*.dll").Where(static file => !file.EndsWith("Tests.dll", StringComparison.Ordinal))
                .SelectMany(ReadStringLiterals).Where(text => text.Contains('/') && folders.Contains(text.Split('/')[0])),
        ];
        Assert.True(referencedNames.Length > 300);
        // A literal that ends in a slash or hyphen is taken as the beginning of a composed name:
        // effects/coin- is accepted because effects/coin-1 exists. Indexing the last character
        // cannot fail, as every text here contains a slash.
        string[] missing = [.. referencedNames.Where(text => !pictures.Contains(text) && !(text[^1] is '/' or '-' && pictures.Any(name => name.StartsWith(text, StringComparison.Ordinal))))];
        Assert.True(missing.Length == 0, $"No picture: {string.Join(", ", missing)}");
    }

    private static IEnumerable<string> ReadStringLiterals(string assembly)
    {
        using PEReader file = new(File.OpenRead(assembly));
        MetadataReader code = file.GetMetadataReader();
        // Walks through the assembly's heap of string literals. It starts at 1 because offset 0
        // holds the empty entry, and GetNextHandle returns a nil handle at the end. The file stays
        // open until the caller has finished enumerating.
        for (UserStringHandle text = MetadataTokens.UserStringHandle(1); !text.IsNil; text = code.GetNextHandle(text))
        {
            yield return code.GetUserString(text);
        }
    }
}
