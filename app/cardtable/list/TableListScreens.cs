namespace Korval.CardTable.List;

/// <summary>What lies between the lobby and a seat.</summary>
public static class TableListScreens
{
    public static void Add(Host host)
    {
        host.Get<Layers>()[Layer.Windows].Add(VuaBaiDepController.Make());
        host.Scenes.Add(SceneNames.TableList, () => TableListLook.Make(host.Get<SessionData>().table!.Game));
    }
}
