namespace Korval.Engine;

/// <summary>An HTTP request whose progress a routine can follow; stopping its owner ends it.</summary>
public sealed class Download : IDisposable
{
    // No way leads back to this computer from a proxy.
    private static readonly HttpClient far = MakeClient(useProxy: true), near = MakeClient(useProxy: false);
    private readonly CancellationTokenSource stop = new();
    private readonly long mostBytes, leastBytes;
    private readonly TimeSpan patience;
    private readonly string? file;

    /// <param name="address">Only http and https.</param>
    /// <param name="limit">The most seconds for the whole request; 0 sets none.</param>
    /// <param name="mostBytes">A longer answer counts as a failure.</param>
    /// <param name="patience">How many seconds the server can keep silent.</param>
    /// <param name="file">The answer is written there while it arrives, in place of <see cref="Bytes"/>. Half of it is never seen there.</param>
    /// <param name="leastBytes">A shorter answer counts as a failure where the server does not say how long it is.</param>
    public Download(string address, double limit = 20, long mostBytes = 64 << 20, double patience = 15, string? file = null, long leastBytes = 0)
    {
        (this.mostBytes, this.patience, this.file, this.leastBytes) = (mostBytes, TimeSpan.FromSeconds(patience), file, leastBytes);
        if (Addresses.IsWeb(address))
        {
            if (limit > 0)
            {
                stop.CancelAfter(TimeSpan.FromSeconds(limit));
            }

            Task = Task.Run(() => Try(() => Fetch(address)));
        }
        else
        {
            Error = "Not a web address.";
            Task = Task.CompletedTask;
        }
    }

    /// <summary>Has its answer already; none is a failure.</summary>
    public Download(byte[]? answer, string? file = null)
    {
        (Length, mostBytes, patience, this.file) = (answer?.Length ?? 0, long.MaxValue, Timeout.InfiniteTimeSpan, file);
        Error = answer == null ? "Nothing is there." : null;
        Task = answer == null ? Task.CompletedTask : Try(() => Take(new MemoryStream(answer)));
    }

    public Task Task { get; }
    public byte[]? Bytes { get; private set; }
    public string? Error { get; private set; }

    /// <summary>It has failed because its file cannot be written: the server is not to blame.</summary>
    public bool IsUnwritable { get; private set; }

    /// <summary>How long the server says that the answer is; 0 while nobody knows. A shorter one counts as a failure.</summary>
    public long Length { get; private set; }

    /// <summary>From 0 to 1; 0 while the length is not known.</summary>
    public float Progress { get; private set; }

    /// <summary>Bytes that have arrived so far.</summary>
    public long Received { get; private set; }

    public string? Text => Bytes == null ? null : System.Text.Encoding.UTF8.GetString(Bytes);

    public static implicit operator Wait(Download download) => download.Task;

    private static HttpClient MakeClient(bool useProxy)
    {
        SocketsHttpHandler way = new()
        {
            ConnectTimeout = TimeSpan.FromSeconds(10),
            UseProxy = useProxy,
            ConnectCallback = static async (context, stop) => await Connections.OpenAsync(context.DnsEndPoint, stop).ConfigureAwait(false),
        };
        return new(way) { Timeout = Timeout.InfiniteTimeSpan };
    }

    private async Task Try(Func<Task> act)
    {
        try
        {
            await act().ConfigureAwait(false);
        }
        catch (Exception fault) // an answer can lead to any address
        {
            Error = fault.Message;
        }
    }

    private async Task Fetch(string address)
    {
        using HttpResponseMessage answer = await (new Uri(address).IsLoopback ? near : far).GetAsync(address, HttpCompletionOption.ResponseHeadersRead, stop.Token).WaitAsync(patience).ConfigureAwait(false);
        answer.EnsureSuccessStatusCode();
        Length = answer.Content.Headers.ContentLength ?? 0;
        using Stream body = await answer.Content.ReadAsStreamAsync(stop.Token).ConfigureAwait(false);
        await Take(body).ConfigureAwait(false);
    }

    private async Task Take(Stream body)
    {
        NewFile? beside = null;
        OnDisk(() => beside = file == null ? null : new(file));
        using NewFile? closing = beside;
        Stream all = beside?.Stream ?? (Stream)new MemoryStream();
        byte[] part = new byte[64 << 10];
        int read;
        while ((read = await body.ReadAsync(part, stop.Token).AsTask().WaitAsync(patience).ConfigureAwait(false)) > 0)
        {
            Received += read;
            if (Math.Max(Length, Received) > mostBytes)
            {
                throw new IOException("The answer is too long.");
            }

            OnDisk(() => all.Write(part, 0, read));
            Progress = Length > 0 ? Math.Min(1, (float)Received / Length) : 0;
        }

        if (Length == 0 && Received < leastBytes)
        {
            throw new IOException("The answer is too short.");
        }

        OnDisk(() => beside?.TakePlace());
        Bytes = (all as MemoryStream)?.ToArray();
        Progress = 1;
    }

    // What fails in between is no fault of the server.
    private void OnDisk(Action write)
    {
        IsUnwritable = true;
        write();
        IsUnwritable = false;
    }

    public void Dispose() => stop.Cancel();
}

/// <summary>The way to pages and files of the web. Tests put pages of their own in its place.</summary>
public class Web
{
    public virtual Download Get(string address, double limit = 20, long mostBytes = 64 << 20, string? file = null, long leastBytes = 0) =>
        new(address, limit, mostBytes, file: file, leastBytes: leastBytes);
}

public static class Addresses
{
    /// <summary>Only these are ever opened or fetched.</summary>
    public static bool IsWeb(string? address) =>
        Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps);
}
