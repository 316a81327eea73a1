#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "workshop/jobs.hpp"

// art/drawn.tsv: what each file of res/ was drawn from. It is committed, so that a fresh clone knows what is
// up to date, and so that tools/check-art finds what somebody forgot to draw.
//
//   NAME  CHECKSUM  FILES READ  FILES WRITTEN      "~" stands for the name; the first line is the program's
//   own
namespace art {

class Record {
public:
    Record();
    void save() const;

    bool isCurrent(const Job& job) const;
    bool covers(const Job& job, const std::string& name) const;  // whether the job gives files of this name
    std::set<std::string> writtenFor(const Job& job) const;
    void note(const Job& job, const std::set<std::string>& read, const std::set<std::string>& written);
    void forget(const Job& job) { entries.erase(job.name); }
    // What was drawn for lines that are no more. Gives the files that nothing draws now.
    std::set<std::string> forgetAllBut(const std::vector<Job>& jobs);

    bool programChanged() const { return program != drawnBy; }
    void noteProgram() { drawnBy = program; }

private:
    struct Entry {
        std::string sum;
        std::set<std::string> read, written;
    };

    std::string program, drawnBy;  // checksums of the code that draws
    std::map<std::string, Entry> entries;
};

}  // namespace art
