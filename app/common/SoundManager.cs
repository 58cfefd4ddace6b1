namespace Korval.Common;

/// <summary>The game's sounds by their kinds, behind the player's two switches: one for all sounds, one for the music alone.</summary>
public sealed class SoundManager
{
    private readonly Host host;
    private bool soundsEnabled = true, musicEnabled = true;

    public SoundManager(Host host)
    {
        this.host = host;
        host.Sounds.GetRule = SoundRules.GetRule;
    }

    /// <summary>Sounds are heard. Without them a tune that plays goes on, but no new one is heard until they are back.</summary>
    public bool isEnableMusic
    {
        set
        {
            soundsEnabled = value;
            foreach (SoundChannel channel in Enum.GetValues<SoundChannel>())
            {
                if (channel != SoundChannel.Music)
                {
                    host.Sounds.SetMuted(channel, !value);
                }
            }

            if (value)
            {
                host.Sounds.SetMuted(SoundChannel.Music, !musicEnabled);
            }
        }
    }

    /// <summary>Background music is heard; switched on, the tune that was asked for last goes on.</summary>
    public bool isEnableBGM
    {
        set
        {
            musicEnabled = value;
            host.Sounds.SetMuted(SoundChannel.Music, !value);
        }
    }

    public void PlayUISound(string name) => host.Sounds.Play(null, name, SoundChannel.Interface);
    public void PlayEffectSound(string name) => host.Sounds.Play(null, name, SoundChannel.Effects);

    /// <summary>Changes the tune; an empty name is silence.</summary>
    public void PlayBackgroundSound(string name)
    {
        host.Sounds.SetMuted(SoundChannel.Music, !(soundsEnabled && musicEnabled));
        host.Sounds.PlayMusic(name);
    }
}
