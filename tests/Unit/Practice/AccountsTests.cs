using Korval.Practice;

namespace Korval.Tests.Practice;

public sealed class AccountsTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-accounts").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void What_could_not_be_written_is_written_the_next_time()
    {
        PracticeOptions options = new() { DataFolder = folder };
        using PracticeServer server = new(options);
        string blocked = Path.Combine(folder, "practice-accounts.json.new");
        Directory.CreateDirectory(blocked);
        server.Accounts.Create("maytrang", "matkhau1");
        server.Advance(6);
        Directory.Delete(blocked);
        server.Advance(5);
        Assert.NotNull(new Accounts(folder).Find("maytrang"));
    }
}
