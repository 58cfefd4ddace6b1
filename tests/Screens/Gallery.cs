using Korval.Engine;
using Korval.Engine.Sheet;
using Korval.Kit;

namespace Korval.Screens;

/// <summary>Every screen in its important states. A new screen adds its entries here.</summary>
internal static class Gallery
{
    public sealed record Entry(string Name, Action<TestHost> Arrange);

    public static readonly Entry[] All =
    [
        new("sheet", host =>
        {
            host.Show(ComponentSheet.Make());
            host.Type("login/name", "maytrang");
            host.Find("login/password").Get<TextField>().Text = "matkhau1";
            host.Advance(0.5);
        }),
    ];
}
