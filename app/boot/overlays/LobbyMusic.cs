namespace Korval.Boot.Overlays;

/// <summary>The lobby has a tune; other screens choose their own, or silence.</summary>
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
