namespace Korval.AccountUi.Frame;

/// <summary>What a tab shows.</summary>
internal abstract class TabPage : Component
{
    /// <summary>The tab has been chosen; the page begins to come in.</summary>
    public virtual void Enter() { }

    /// <summary>The page is in its place: time to ask for what it shows.</summary>
    public virtual void RequestTabData() { }
}
