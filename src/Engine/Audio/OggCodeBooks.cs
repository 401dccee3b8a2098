namespace Engine;

/// <summary>
/// Adds up the sizes that the code books of a Vorbis setup packet state. A few bytes can describe a book of millions of entries, and the
/// decoder builds every one of them. Only sizes are read here; whether the books make sense is for the decoder to say.
/// </summary>
/// <param name="packet">The setup packet without its leading mark.</param>
internal sealed class OggCodeBooks(byte[] packet)
{
    // limits for all books together; encoders stay below a tenth of either
    const long MostEntries = 1 << 19;
    const long MostNumbers = 1 << 22;

    const int CodeLengthBits = 5;
    const int NoTable = 0;
    const int LatticeTable = 1;
    const int CurveFloor = 0;

    readonly List<(int Entries, int Dimensions)> books = [];
    long allEntries;
    long allNumbers;
    long position;

    /// <summary>Throws <see cref="InvalidDataException"/> when the code books are too large or malformed.</summary>
    public void Check()
    {
        for (int left = Read(8) + 1; left > 0; left--)
        {
            Skip(24); // the book's mark
            int dimensions = Read(16);
            int entries = Read(24);
            books.Add((entries, dimensions));
            Count(books.Count - 1);
            SkipCodeLengths(entries);
            SkipTable(entries, dimensions);
        }
        Skip(16 * (Read(6) + 1)); // unused placeholder fields of the format
        for (int left = Read(6) + 1; left > 0; left--)
            SkipFloor();
        for (int left = Read(6) + 1; left > 0; left--)
            CountResidue();
    }

    void Count(int book)
    {
        if (book >= books.Count)
            throw new InvalidDataException($"it names code book {book} of {books.Count}");
        var (entries, dimensions) = books[book];
        allEntries += entries;
        allNumbers += (long)entries * dimensions;
        if (allEntries > MostEntries || allNumbers > MostNumbers)
            throw new InvalidDataException($"its code books claim {allEntries} entries with {allNumbers} numbers");
    }

    /// <summary>For each residue the decoder builds a table as large as the book of its classes, so that book counts again.</summary>
    void CountResidue()
    {
        Skip(16 + 24 + 24 + 24); // kind, begin, end, size of a partition
        int classes = Read(6) + 1;
        Count(book: Read(8));
        int passBooks = 0;
        for (int i = 0; i < classes; i++)
        {
            passBooks += int.PopCount(Read(3));
            if (Read(1) == 1)
                passBooks += int.PopCount(Read(5));
        }
        Skip(8 * passBooks);
    }

    void SkipFloor()
    {
        if (Read(16) == CurveFloor)
        {
            Skip(8 + 16 + 16 + 6 + 8); // order, rate, size of the map, bits and offset of the amplitude
            Skip(8 * (Read(4) + 1)); // books
            return;
        }
        var partitionClasses = new int[Read(5)];
        for (int i = 0; i < partitionClasses.Length; i++)
            partitionClasses[i] = Read(4);
        var classPoints = new int[partitionClasses.DefaultIfEmpty(-1).Max() + 1];
        for (int i = 0; i < classPoints.Length; i++)
        {
            classPoints[i] = Read(3) + 1;
            int subclassBits = Read(2);
            int mainBooks = subclassBits > 0 ? 1 : 0;
            Skip(8 * (mainBooks + (1 << subclassBits)));
        }
        Skip(2); // multiplier
        int pointBits = Read(4);
        Skip(pointBits * partitionClasses.Sum(kind => classPoints[kind]));
    }

    void SkipCodeLengths(int entries)
    {
        bool ordered = Read(1) == 1;
        if (ordered)
        {
            // the first length, then how many entries have each length
            Skip(CodeLengthBits);
            for (int left = entries; left > 0; )
                left -= Read(int.Log2(left) + 1);
            return;
        }
        bool sparse = Read(1) == 1;
        for (int i = 0; i < entries; i++)
            if (!sparse || Read(1) == 1)
                Skip(CodeLengthBits);
    }

    void SkipTable(int entries, int dimensions)
    {
        int kind = Read(4);
        if (kind == NoTable)
            return;
        if (dimensions == 0)
            throw new InvalidDataException("a code book has a table without dimensions");
        Skip(32 + 32); // least value and step
        int valueBits = Read(4) + 1;
        Skip(1); // whether values add up
        long values = kind == LatticeTable ? WholeRoot(entries, dimensions) : (long)entries * dimensions;
        Skip(values * valueBits);
    }

    static int WholeRoot(int number, int degree)
    {
        int root = (int)Math.Round(Math.Pow(number, 1.0 / degree));
        return Math.Pow(root, degree) > number ? root - 1 : root;
    }

    /// <summary>Reads a number of so many bits, lowest bit first.</summary>
    int Read(int bits)
    {
        long at = position;
        Skip(bits);
        int value = 0;
        for (int i = 0; i < bits; i++, at++)
            value |= ((packet[at / 8] >> (int)(at % 8)) & 1) << i;
        return value;
    }

    void Skip(long bits)
    {
        position += bits;
        if (position > 8L * packet.Length)
            throw new InvalidDataException("its code books are cut short");
    }
}
