// A page of scenario text: one record for each line, in code page 950 with control codes between the characters. What
// stands before the mark is committed; what was added since can be replaced, and is gone when a save is loaded.
//
// A page is filled line by line:
//
//     stream.Clear();
//     for (each line) {
//         if (not the first) { stream.AppendLineBreak(); stream.SetMark(); }
//         stream.SetPendingString(line);
//         stream.SetMark();
//     }
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "files/File.h"

/// Bytes of the first character or control code; 0 when the text ends within it.
std::size_t TbtsCharSize(std::string_view text);
/// How many characters the text shows; -1 when it ends within a character or control code.
int TbtsCountChars(std::string_view text);

class CTbtsStream {
public:
    static constexpr std::size_t MaxRecords = 255;
    static constexpr std::size_t MaxPendingString = 1024;

    enum class From { Start, Mark };

    CTbtsStream() = default;
    explicit CTbtsStream(std::size_t maxRecordLength) : m_maxRecordLength(maxRecordLength) {}
    bool operator==(const CTbtsStream&) const = default;

    void Clear();
    /// As a record of its own, or at the end of the last one. A record that grows too long gives E_INVALIDARG, but
    /// keeps the text.
    HRESULT AppendRecord(std::string_view text, bool newRecord);
    /// What is appended next begins a line.
    HRESULT AppendLineBreak() { return AppendRecord({}, true); }

    void SetMark();
    void RevertToMark();
    /// Puts the text, up to its terminator if it has one, in the place of what follows the mark. '\n' begins a record.
    HRESULT SetPendingString(std::string_view text);
    /// The same with records, of which the first goes on with the last committed one.
    HRESULT SetPendingRecords(std::span<const std::string> records);

    const std::vector<std::string>& GetRecords() const { return m_records; }
    /// Counts the marked record, which pending text may have extended.
    std::size_t GetPendingCount() const;
    /// From the mark, record 0 is what was added to the marked one. Empty, and a log line, for a record beyond the
    /// last.
    std::string_view GetRecord(From from, std::size_t index) const;

    HRESULT CopyFrom(const CTbtsStream& other);
    HRESULT Write(const File& file) const;
    /// What was committed when it was written. A failure leaves the stream as it was.
    HRESULT Read(const File& file);

private:
    static constexpr std::size_t DefaultMaxRecordLength = 0x10000000;

    bool IsMarkValid() const;

    std::vector<std::string> m_records;
    std::size_t m_markCount = 0;
    std::size_t m_markLength = 0;  ///< Of the last marked record.
    std::size_t m_maxRecordLength = DefaultMaxRecordLength;
};
