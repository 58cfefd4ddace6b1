/*
 * Feeds the computer's default playback device with stereo float samples from the mixer. Open
 * passes SDL a handle to the mixer, and WriteSamples, which SDL calls when the stream needs data,
 * turns the handle back into the mixer and lets it fill the samples. HasDevice in the host's
 * sounds is true from a successful Open until Dispose.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Korval.Engine;

/// <summary>Plays the mixer's sound on the computer's sound device. SDL requests the samples on a thread of its own.</summary>
internal sealed unsafe class SoundDevice : IDisposable
{
    private readonly SDL_AudioStream* stream;
    private readonly GCHandle mixer;
    private readonly Host host;

    private SoundDevice(Host host, SDL_AudioStream* stream, GCHandle mixer)
    {
        this.host = host;
        this.stream = stream;
        this.mixer = mixer;
    }

    /// <summary>Returns null if there is no sound device. The game then continues without sound.</summary>
    public static SoundDevice? Open(Host host)
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            return null;
        }

        SDL_AudioSpec format = new() { format = SDL_AUDIO_F32, channels = 2, freq = Mixer.SampleRate };
        // Native code can only hold a plain value, and the garbage collector may move the mixer.
        // The handle stays valid through both and keeps the mixer alive until it is freed.
        GCHandle mixer = GCHandle.Alloc(host.Sounds.Mixer);
        nint userData = GCHandle.ToIntPtr(mixer);
        SDL_AudioStream* stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &WriteSamples, userData);
        if (stream == null)
        {
            mixer.Free();
            return null;
        }

        SDL_ResumeAudioStreamDevice(stream);
        host.Sounds.HasDevice = true;
        return new(host, stream, mixer);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void WriteSamples(nint data, SDL_AudioStream* stream, int neededBytes, int totalBytes)
    {
        if (GCHandle.FromIntPtr(data).Target is not Mixer mixer)
        {
            return;
        }

        Span<float> buffer = stackalloc float[2048];
        for (int remainingSamples = neededBytes / sizeof(float); remainingSamples > 0; remainingSamples -= buffer.Length)
        {
            // Rounds up to an even number, so that a chunk holds whole left and right pairs. A
            // request for 4800 samples is filled in chunks of 2048, 2048 and 704.
            Span<float> chunk = buffer[..Math.Min(buffer.Length, (remainingSamples + 1) & ~1)];
            mixer.Fill(chunk);
            fixed (float* samples = chunk)
            {
                SDL_PutAudioStreamData(stream, (nint)samples, chunk.Length * sizeof(float));
            }
        }
    }

    public void Dispose()
    {
        host.Sounds.HasDevice = false;
        // The stream must go before the handle, because WriteSamples reads the handle for as long
        // as the stream can call it.
        SDL_DestroyAudioStream(stream);
        mixer.Free();
    }
}
