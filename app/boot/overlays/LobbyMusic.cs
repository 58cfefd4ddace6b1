namespace Korval.Boot.Overlays;

/// <summary>The lobby has a tune; other screens choose their own, or silence.</summary>
internal sealed class LobbyMusic : Component
{
    protected override void OnCreated() => Host.Scenes.Loaded.Listen(UntilDestroyed, OnScene);

    private void OnScene(string name)
    {
        if (name == SceneNames.Lobby)
        {
            Host.Get<SoundManager>().PlayBackgroundSound("background");
        }
    }
}
