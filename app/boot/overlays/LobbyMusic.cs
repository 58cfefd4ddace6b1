namespace Korval.Boot.Overlays;

/// <summary>Plays the lobby's music. The other screens start their own music, or stop it.</summary>
internal sealed class LobbyMusic : Component
{
    protected override void OnCreated() => Host.Scenes.Loaded.Listen(UntilDestroyed, OnSceneLoaded);

    private void OnSceneLoaded(string name)
    {
        if (name == SceneNames.Lobby)
        {
            Host.Get<SoundManager>().PlayBackgroundSound("background");
        }
    }
}
