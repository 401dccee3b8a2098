using System.Diagnostics;
using System.Net.Sockets;

public partial class GameSocket
{
    Thread StartThread(Action run, string name)
    {
        var thread = new Thread(() => RunGuarded(run)) { IsBackground = true, Name = GSName + " " + name };
        thread.Start();
        return thread;
    }

    /// <summary>Waits a limited time for a thread to end, and logs the beginning and the end of the wait.</summary>
    static void Join(Thread? thread, string name)
    {
        if (thread is not { IsAlive: true })
            return;
        LoggerHelper.Debug($"begin join {name} thread");
        thread.Join(JoinTime);
        LoggerHelper.Debug($"end join {name} thread");
    }

    void RunGuarded(Action run)
    {
        try
        {
            run();
        }
        catch (Exception e)
        {
            LoggerHelper.Except(e, GSName);
            TellClosed();
        }
    }

    void Connect()
    {
        NetworkStream stream;
        try
        {
            connection = stream = Open();
        }
        catch (Exception e)
        {
            if (!stopFlag)
                LogFailure(e);
            TellClosed();
            return;
        }
        unreachable.TryRemove((ip, port), out _);
        if (stopFlag)
        {
            stream.Close(); // the socket was disposed meanwhile: nobody else closes the connection
            return;
        }
        OnConnected?.Invoke(this); // the owner is told before anything arrives, and before the end of the connection
        recvThread = StartThread(() => Receive(stream), "receive");
        sendThread = StartThread(() => Send(stream), "send");
    }

    /// <summary>
    /// Logs that the server cannot be reached. The operator hears of it once an outage: thousands of waiting players try again all the time.
    /// </summary>
    void LogFailure(Exception e)
    {
        string text = "connect " + ip + ":" + port + "  error:" + e;
        if (unreachable.TryAdd((ip, port), true))
            LoggerHelper.Error(text, true);
        else
            LoggerHelper.ErrorAgain(text);
    }

    /// <summary>Finds the server and connects; ends at once when the socket is disposed.</summary>
    NetworkStream Open() =>
        AddressRace.Connect(ip, (int)port, stopping.Token, socket => LineWatch.Limit(socket, Patience)).GetAwaiter().GetResult();

    void Receive(NetworkStream stream)
    {
        LoggerHelper.Debug($"recvThread start:{GSName},{port},{ip}");
        try
        {
            ReceiveFrom(stream);
            LoggerHelper.Warning("stream can read" + stream.CanRead + ",read thread end ");
        }
        catch (Exception e) when (IsClosed(e)) { }
        catch (Exception e)
        {
            LoggerHelper.Error(GSName + "recv error:" + e.Message + "," + GSName + "," + port + "," + ip, true);
        }
        TellClosed();
        LoggerHelper.Debug($"recvThread end :{port},{ip}");
    }

    void ReceiveFrom(NetworkStream stream)
    {
        long start = Stopwatch.GetTimestamp();
        for (int pass = 1; !stopFlag; pass++)
        {
            if (GSName == "getway")
                Thread.Sleep(delaytm);
            if (!builder.read(stream))
                return;
            if (pass % 100 != 0)
                continue;
            LoggerHelper.Debug($"100 times time:{(long)Stopwatch.GetElapsedTime(start).TotalMilliseconds}");
            start = Stopwatch.GetTimestamp();
        }
    }

    void Send(NetworkStream stream)
    {
        LoggerHelper.Debug($"sendThread start:{GSName},{ip},{port}");
        try
        {
            LoggerHelper.Debug("start send loop");
            while (!stopFlag)
                SendNext(stream);
        }
        catch (Exception e) when (IsClosed(e))
        {
            // let the receive thread first read what arrived before the loss, such as a kick-out
            if (!stopFlag)
                recvThread!.Join(JoinTime);
            TellClosed();
        }
        LoggerHelper.Debug($"sendThread end:{GSName},{ip},{port}");
    }

    /// <summary>Sends the next raw block or command. A command stays at the head of the queue until it is written whole.</summary>
    void SendNext(NetworkStream stream)
    {
        ByteArray? block;
        BaseCmd? cmd;
        lock (lockobj)
        {
            if (sendRawQueue.Count == 0 && sendQueue.Count == 0 && !stopFlag)
                Monitor.Wait(lockobj, LongestSleep);
            sendRawQueue.TryDequeue(out block);
            sendQueue.TryPeek(out cmd);
        }
        if (block != null)
        {
            stream.Write(block.getBuffer(), block.position, block.size());
            return;
        }
        if (cmd == null)
            return;
        try
        {
            builder.write(stream, cmd);
        }
        catch (Exception e) when (!IsClosed(e))
        {
            // the command is dropped: it would fail for ever and hold up all that follow
            LoggerHelper.Error(GSName + " cannot send " + cmd.cmdVal + "/" + cmd.paramVal + ":" + e.Message, true);
            Thread.Sleep(LongestSleep);
        }
        lock (lockobj)
            sendQueue.TryDequeue(out _);
    }

    /// <summary>Whether the failure only says that the connection is gone.</summary>
    bool IsClosed(Exception e) => stopFlag || e is IOException or ObjectDisposedException;

    void TellClosed()
    {
        if (Interlocked.Exchange(ref closedTold, 1) == 0)
            OnClosed?.Invoke(this);
    }
}
