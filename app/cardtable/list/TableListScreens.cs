namespace Korval.CardTable.List;

/// <summary>Adds the table list and the button of the event "Vua bài đẹp".</summary>
public static class TableListScreens
{
    public static void Add(Host host)
    {
        host.Get<Layers>()[Layer.Windows].Add(VuaBaiDepController.MakeNode());
        host.Scenes.Add(SceneNames.TableList, () => TableListLook.MakeNode(host.Get<SessionData>().table!.Game));
    }
}
