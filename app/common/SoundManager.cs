using Korval.Engine;

namespace Korval.Common;

/// <summary>The game's sounds behind the player's two switches.</summary>
public sealed class SoundManager(Host host)
{
    private bool sound = true, music = true;
    private string tune = "";

    /// <summary>Any sound is allowed. Music that plays already goes on; it has a switch of its own.</summary>
    public bool isEnableMusic
    {
        set
        {
            sound = value;
            foreach (SoundChannel channel in (ReadOnlySpan<SoundChannel>)[SoundChannel.Interface, SoundChannel.Effects, SoundChannel.Game, SoundChannel.Speech])
            {
                host.Sounds.SetMuted(channel, !value);
            }
        }
    }

    /// <summary>Music is allowed: switched on, it takes up the tune that was asked for last.</summary>
    public bool isEnableBGM
    {
        set
        {
            music = value;
            host.Sounds.SetMuted(SoundChannel.Music, !value);
            host.Sounds.PlayMusic(value ? tune : "");
        }
    }

    public void PlayUISound(string name) => host.Sounds.Play(name, SoundChannel.Interface);
    public void PlayEffectSound(string name) => host.Sounds.Play(name, SoundChannel.Effects);

    /// <summary>Changes the tune; an empty name is silence.</summary>
    public void PlayBackgroundSound(string name)
    {
        tune = name;
        host.Sounds.PlayMusic(sound && music ? name : "");
    }
}
