#pragma once

#include <map>
#include <set>
#include <string>

#include "workshop/sources.hpp"

// art/drawn.tsv: what each file of res/ was drawn from. It is committed, so that a fresh clone knows what is
// up to date, and so that tools/check-art finds what somebody forgot to draw.
//
//   NAME  CHECKSUM  FILES READ  FILES WRITTEN      "~" stands for the name; the first line is the program's
//   own
namespace art {

class Record {
public:
    struct Entry {
        std::string sum;  // of the source and the files read
        std::set<std::string> read, written;
    };

    Record();
    void save() const;

    // Nothing when it was never drawn.
    const Entry* find(const Source& source) const;
    bool isCurrent(const Source& source) const;
    void note(const Source& source, const std::set<std::string>& read, const std::set<std::string>& written);
    // Drawn with complaints: its files are known, but it stays to be drawn.
    void noteFaulty(const Source& source, const std::set<std::string>& written) {
        entries[source.name] = {"faulty", {}, written};
    }
    // What was drawn for sources that are no more. Gives the files that nothing draws now.
    std::set<std::string> forgetAllBut(const std::vector<Source>& sources);

    bool programChanged() const { return program != drawnBy; }
    void noteProgram() { drawnBy = program; }

private:
    std::string program, drawnBy;  // checksums of the code that draws
    std::map<std::string, Entry> entries;
};

}  // namespace art
