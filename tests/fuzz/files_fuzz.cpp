#include <fstream>

#include "config/config_item.hpp"
#include "core/log.hpp"
#include "core/package.hpp"
#include "engine/armature/armature.hpp"
#include "engine/ui/image.hpp"
#include "engine/ui/label.hpp"
#include "support/test_engine.hpp"

// What an update may bring or a disk may damage: none of it stops the game. The first letter says what kind
// of file the rest is.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    static TestEngine test;
    static const std::filesystem::path folder = [] {
        test.renderer().shown = true;  // pictures are decoded
        const auto res = test.folder.path / "program/res";
        std::filesystem::create_directories(res);
        return res;
    }();
    Log::redirect([](std::string_view) {});
    if (size < 1) return 0;
    const std::string_view content(reinterpret_cast<const char*>(data) + 1, size - 1);
    Engine& engine = test.engine;
    const auto write = [&](const char* name) {
        const std::filesystem::path path = folder / name;
        std::ofstream(path, std::ios::binary) << content;
        return path;
    };
    switch (data[0]) {
    case 'l':
        write("fuzz.layout");
        engine.layouts.forget();
        test.scene().add(engine.layouts.load("fuzz"));
        break;
    case 'a':
        write("fuzz.json");
        engine.armatures.remove("fuzz");
        engine.armatures.add("fuzz");
        if (const ArmatureRef armature = engine.armatures.find("fuzz"))
            for (const auto& movement : armature->movements)
                test.scene().add(make<Armature>("fuzz")).play(movement.name);
        break;
    case 'p':
        write("fuzz.png");
        engine.pictures.forget();
        test.scene().add(make<Image>("fuzz"));            // halved where it has finer pixels
        (void)decodePicture(std::string(content), true);  // as large windows show it
        (void)decodePhoto(std::string(content));
        break;
    case 'f':
        write("fuzz.fnt");
        engine.fonts.forget();
        test.scene().add(make<Label>("12")).setFont("fuzz.fnt");
        break;
    case 'z': (void)installPackage(write("fuzz.zip"), engine.files.writable); break;
    case 't': {
        TableFaults faults;
        Table<DropRow> drops;
        drops.read(content, "drop.tsv", faults);
        break;
    }
    default: return -1;
    }
    test.frames(3);
    test.picture();
    test.scene().removeAllChildren();
    test.frames(1);
    engine.pictures.forget();
    return 0;
}
