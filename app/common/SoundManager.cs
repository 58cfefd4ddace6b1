namespace Korval.Common;

/// <summary>Plays the sounds of the portal and the games. The player can switch off all sounds, or only the music.</summary>
public sealed class SoundManager
{
    private readonly Host host;
    private bool areSoundsEnabled = true, isMusicEnabled = true;

    public SoundManager(Host host)
    {
        this.host = host;
        host.Sounds.GetRule = SoundRules.GetRule;
    }

    /// <summary>
    /// Whether sounds are on. If switched off, the current background music continues, but new music stays silent
    /// until sounds are on again.
    /// </summary>
    public bool isEnableMusic
    {
        set
        {
            areSoundsEnabled = value;
            foreach (SoundChannel channel in Enum.GetValues<SoundChannel>())
            {
                if (channel != SoundChannel.Music)
                {
                    host.Sounds.SetMuted(channel, !value);
                }
            }

            if (value)
            {
                host.Sounds.SetMuted(SoundChannel.Music, !isMusicEnabled);
            }
        }
    }

    /// <summary>Whether background music is on. If switched on again, the music that was requested last continues.</summary>
    public bool isEnableBGM
    {
        set
        {
            isMusicEnabled = value;
            host.Sounds.SetMuted(SoundChannel.Music, !value);
        }
    }

    public void PlayUISound(string name) => host.Sounds.Play(null, name, SoundChannel.Interface);
    public void PlayEffectSound(string name) => host.Sounds.Play(null, name, SoundChannel.Effects);

    /// <summary>Changes the background music. An empty name stops it.</summary>
    public void PlayBackgroundSound(string name)
    {
        host.Sounds.SetMuted(SoundChannel.Music, !(areSoundsEnabled && isMusicEnabled));
        host.Sounds.PlayMusic(name);
    }
}
