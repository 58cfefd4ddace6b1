namespace Korval.CardTable.List;

/// <summary>Adds the table list and the button of the event "Vua bài đẹp".</summary>
public static class TableListScreens
{
    public static void Add(Host host)
    {
        host.Get<Layers>()[Layer.Windows].Add(VuaBaiDepController.Make());
        host.Scenes.Add(SceneNames.TableList, () => TableListLook.Make(host.Get<SessionData>().table!.Game));
    }
}
