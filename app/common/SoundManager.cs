using Korval.Engine;

namespace Korval.Common;

/// <summary>The game's sounds by their kinds, behind the player's two switches: one for the music, one for all else.</summary>
public sealed class SoundManager
{
    private readonly Host host;

    public SoundManager(Host host)
    {
        this.host = host;
        host.Sounds.RuleOf = SoundRules.Of;
    }

    /// <summary>Sounds other than music are heard.</summary>
    public bool isEnableMusic
    {
        set
        {
            foreach (SoundChannel channel in Enum.GetValues<SoundChannel>())
            {
                if (channel != SoundChannel.Music)
                {
                    host.Sounds.SetMuted(channel, !value);
                }
            }
        }
    }

    /// <summary>Background music is heard; switched on, the tune that was asked for last goes on.</summary>
    public bool isEnableBGM
    {
        set => host.Sounds.SetMuted(SoundChannel.Music, !value);
    }

    public void PlayUISound(string name) => host.Sounds.Play(name, SoundChannel.Interface);
    public void PlayEffectSound(string name) => host.Sounds.Play(name, SoundChannel.Effects);

    /// <summary>Changes the tune; an empty name is silence.</summary>
    public void PlayBackgroundSound(string name) => host.Sounds.PlayMusic(name);
}
