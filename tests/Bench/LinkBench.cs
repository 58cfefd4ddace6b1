/*
 * Times two stages of a message's way through the client and prints a line for each. Decode reads
 * one prepared frame through IncomingMessage and again by raw offsets, and prints the ratio.
 * Dispatch logs in a test client, pushes events from the server's session and runs a frame after
 * every hundred, so that they reach the Listener. The two stages share no state.
 */
using System.Buffers.Binary;
using System.Diagnostics;
using Korval.Engine;
using Korval.Kit;
using Korval.Net;
using Korval.Practice;

namespace Korval.Bench;

/// <summary>What a frame costs from the link to its handler.</summary>
internal static class LinkBench
{
    private const int Fields = 50;

    public static void Run()
    {
        Decode();
        Dispatch();
    }

    private static void Decode()
    {
        OutgoingRequest request = new("BALANCE_CHANGED");
        for (int i = 0; i < Fields; i++)
        {
            request.WriteByte(i).WriteInt(i * 1000).WriteLong(i * 1_000_000L);
        }

        byte[] frame = request.ToBytes(CommandTable.Standard);
        List<double> own = [], plain = [];
        // Both readers add to this sum and the printed line depends on it, so the reads can't be
        // dropped as unused work.
        long sum = 0;
        for (int round = 0; round < 15; round++)
        {
            own.Add(Time(() =>
            {
                IncomingMessage message = new(frame);
                for (int i = 0; i < Fields; i++)
                {
                    sum += message.ReadByte() + message.ReadInt() + message.ReadLong();
                }
            }));
            plain.Add(Time(() =>
            {
                // Rows start after two bytes and take 1 + 4 + 8 = 13 each: row 3 begins at 41, its
                // int at 42, its long at 46. This must match what is written into the request
                // above.
                int at = 2;
                for (int i = 0; i < Fields; i++)
                {
                    sum += (sbyte)frame[at] + BinaryPrimitives.ReadInt32BigEndian(frame.AsSpan(at + 1)) + BinaryPrimitives.ReadInt64BigEndian(frame.AsSpan(at + 5));
                    at += 13;
                }
            }));
        }

        double ratio = own.Min() / plain.Min(); // both are too short for anything else to hold
        Console.WriteLine($"{"reading a frame",-26}  {ratio,8:0.00} x a plain reader ({own.Min() * 1000:0} against {plain.Min() * 1000:0} ns for {3 * Fields} numbers){(sum == 1 ? " " : "")}");
    }

    private static double Time(Action read)
    {
        const int Times = 20_000;
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Times; i++)
        {
            read();
        }

        return Stopwatch.GetElapsedTime(start).TotalMicroseconds / Times;
    }

    private sealed class Listener : Component
    {
        public long Sum;

        /// <summary>
        /// Reads in the order in which Send writes: byte, long, long. Each event adds 1 + 1 + 2 =
        /// 4.
        /// </summary>
        protected override void OnCreated() => this.Listen("BALANCE_CHANGED", message => Sum += message.ReadByte() + message.ReadLong() + message.ReadLong());
    }

    private static void Dispatch()
    {
        using TestClient client = new(options: new() { Log = new() });
        client.LogIn();
        Listener listener = new();
        client.Host.Show(new("listener", Box.FillParent, listener));
        Session server = client.Link!.Session!;
        // Runs the whole path before the clock starts, so that first-time work such as compiling
        // weighs less in the result.
        Send(1_000);

        const int Events = 200_000;
        long bytes = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
        Send(Events);
        double seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        long perEvent = (GC.GetAllocatedBytesForCurrentThread() - bytes) / Events;
        Console.WriteLine($"{"events to their handlers",-26}  {Events / seconds,8:0} a second, {perEvent} bytes each with the practice server's writing");

        void Send(int count)
        {
            for (int i = 0; i < count; i++)
            {
                server.Push("BALANCE_CHANGED", static note => note.WriteByte(1).WriteLong(1).WriteLong(2));
                // True for i = 99, 199 and so on, so a count that is a multiple of 100 leaves no
                // events without a frame after them.
                if (i % 100 == 99)
                {
                    client.Host.Frame();
                }
            }
        }
    }
}
