using Korval.Engine;
using Korval.Engine.Sheet;

namespace Korval.Screens;

internal static class SheetGallery
{
    public static readonly Entry[] Entries =
    [
        new("sheet", client =>
        {
            client.Host.Show(ComponentSheet.Make());
            client.Host.Type("login/name", "maytrang");
            client.Host.Find("login/password").Get<TextField>().Text = "matkhau1";
            client.Host.Advance(0.5);
        }),
    ];
}
