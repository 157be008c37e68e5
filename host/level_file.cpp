/*
 * Turns the text of a level into geometry and objects, and refuses values that the given classes
 * don't take. An unindented line begins a piece of geometry, an object or a new surface; an
 * indented one sets a property of the object begun last. Values are checked while the lines are
 * read but kept as text; name, place and size are taken from them after the last line. The objects
 * point to the given classes, so these must outlive the level.
 */
#include "host/level_file.h"

#include "host/text_file.h"

#include <algorithm>
#include <map>

namespace host {

namespace {

constexpr std::int32_t kSurfaceCount = 64;

/// What every object may have, whatever its class declares.
const PropertyDef kCommonProperties[] = {
    {"Name", PropertyType::String},  {"Pos", PropertyType::Vector},  {"Rotation", PropertyType::Rotation},
    {"Scale", PropertyType::Vector}, {"Dims", PropertyType::Vector}, {"Filename", PropertyType::String},
};
// Wraps the list as a class, so that FindProperty can search it like declared properties. It never
// becomes the class of an object.
const ClassDef kAnyObject{.propertyCount = std::size(kCommonProperties), .properties = kCommonProperties};

/// The property that gives objects of the class their size, null when none does.
const PropertyDef* FindBoxProperty(const ClassDef* objectClass) {
    // The class comes before its parents, so a size property of its own hides an inherited one. A
    // null class skips the loop.
    for (; objectClass; objectClass = objectClass->parent) {
        const std::span own(objectClass->properties, static_cast<std::size_t>(objectClass->propertyCount));
        const auto found = std::ranges::find_if(own, [](const PropertyDef& it) { return it.flags & kPropertyBox; });
        if (found != own.end()) return &*found;
    }
    return nullptr;
}

/// The server needs nothing of a class without code: it is made as its parent, and its properties aren't known.
bool HasCode(const ClassDef* objectClass) {
    // A class has code of its own when its construct differs from its parent's. One class on the
    // way up that shares it is enough for false.
    for (; objectClass->parent; objectClass = objectClass->parent) {
        if (objectClass->construct == objectClass->parent->construct) return false;
    }
    return true;
}

class LevelParser {
public:
    LevelParser(std::string_view text, std::string_view fileName, std::span<const ClassDef* const> classes)
        : m_File(text, fileName) {
        // Of two classes with the same name, emplace keeps the first.
        for (const ClassDef* objectClass : classes) m_Classes.emplace(objectClass->name, objectClass);
    }

    // Can run only once per parser, since it moves the level out.
    Level Parse() {
        for (const TextLine& line : m_File.lines) {
            if (line.indented)
                AddProperty(line);
            else
                Begin(line);
        }
        // Properties may come in any order, so the fields are filled when all lines are read.
        for (LevelObject& object : m_Level.objects) Place(object);
        return std::move(m_Level);
    }

private:
    void Begin(const TextLine& line) {
        // These three words are compared before the classes are searched, so they can't name an
        // object.
        const std::string& kind = line.words[0];
        if (kind == "surface") return SetSurface(line);
        if (kind == "box") return AddBox(line);
        if (kind == "triangle") return AddTriangle(line);
        const auto found = m_Classes.find(kind);
        if (found == m_Classes.end() && !m_Classes.empty()) m_File.Fail(line, "there is no class \"" + kind + "\"");
        m_File.ExpectWords(line, 1, "a class alone, with the properties in indented lines below it");
        LevelObject& object = m_Level.objects.emplace_back();
        object.className = kind;
        // Without classes, found is the end of the map and mustn't be read. With classes, an
        // unknown name has failed above.
        object.info.objectClass = m_Classes.empty() ? nullptr : found->second;
        object.line = line.number;
    }

    void SetSurface(const TextLine& line) {
        // The count includes the keyword: "surface 3" has two words, a box 1 + 2 * 3 = 7, a
        // triangle 1 + 3 * 3 = 10.
        m_File.ExpectWords(line, 2, "surface NUMBER");
        const std::int32_t surface = m_File.Int(line, line.words[1]);
        if (surface < 0 || surface >= kSurfaceCount) m_File.Fail(line, "surfaces are numbered from 0 to 63");
        // Holds for all boxes and triangles that follow, until the next surface line. Before the
        // first one it is 0.
        m_nSurface = static_cast<std::uint32_t>(surface);
    }

    void AddBox(const TextLine& line) {
        m_File.ExpectWords(line, 7, "box  X Y Z  X Y Z");
        const LTVector a = m_File.Vector(line, 1), b = m_File.Vector(line, 4);
        // The corners may be any two opposite ones, so they are sorted by axis: "10 0 -10  -10 20
        // 10" gives the minimum -10 0 -10 and the maximum 10 20 10.
        m_Level.boxes.push_back({{std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)},
                                 {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)},
                                 m_nSurface});
    }

    void AddTriangle(const TextLine& line) {
        m_File.ExpectWords(line, 10, "triangle  X Y Z  X Y Z  X Y Z");
        m_Level.triangles.push_back(
            {{m_File.Vector(line, 1), m_File.Vector(line, 4), m_File.Vector(line, 7)}, m_nSurface});
    }

    void AddProperty(const TextLine& line) {
        if (m_Level.objects.empty()) m_File.Fail(line, "an indented line belongs below an object");
        ObjectCreateInfo& info = m_Level.objects.back().info;
        const std::string& name = line.words[0];
        // Without a class there is nothing to check against, and any property is kept.
        if (info.objectClass) CheckProperty(line, *info.objectClass);
        if (info.Find(name)) m_File.Fail(line, "\"" + name + "\" is set twice");
        std::string value;
        // Joins the words with single spaces, so "Pos  100  0  -50" is kept as "100 0 -50". A name
        // alone gives an empty text.
        for (std::size_t i = 1; i < line.words.size(); ++i) value += (i > 1 ? " " : "") + line.words[i];
        info.properties.emplace_back(name, std::move(value));
    }

    void CheckProperty(const TextLine& line, const ClassDef& objectClass) {
        const std::string& name = line.words[0];
        const PropertyDef* property = FindProperty(&objectClass, name);
        // The class is asked first, so its own declaration decides the type when it has one of the
        // common names.
        if (!property) property = FindProperty(&kAnyObject, name);
        const std::string className = objectClass.name;
        if (property)
            CheckValue(line, *property);
        else if (HasCode(&objectClass))
            m_File.Fail(line, "class " + className + " has no property \"" + name + "\"");
        else
            m_Level.warnings.push_back(
                AtLine(m_File.name, line.number,
                       "the server needs nothing of " + className + ": nobody reads \"" + name + "\""));
    }

    void CheckValue(const TextLine& line, const PropertyDef& property) const {
        const auto expect = [&](std::size_t values, const char* what) {
            // One more word than values, for the name of the property in front.
            m_File.ExpectWords(line, values + 1, std::string(property.name) + " and " + what);
        };
        switch (property.type) {
            case PropertyType::String:
                if (line.words.size() < 2) expect(1, "a text, \"\" for an empty one");
                break;
            case PropertyType::Vector:
            case PropertyType::Color:
            case PropertyType::Rotation:
                expect(3, "three numbers");
                // Read only to make a malformed number fail here, where the line is known; the
                // result is dropped. Real and Int below do the same.
                m_File.Vector(line, 1);
                break;
            case PropertyType::Real:
                expect(1, "a number");
                m_File.Real(line, line.words[1]);
                break;
            case PropertyType::Bool:
                expect(1, "0 or 1");
                // The line has exactly two words by now, so asking for no value is sure to fail
                // and gives the message.
                if (line.words[1] != "0" && line.words[1] != "1") expect(0, "0 or 1");
                break;
            case PropertyType::Flags:
            case PropertyType::LongInt:
                expect(1, "a whole number");
                m_File.Int(line, line.words[1]);
                break;
        }
    }

    static void Place(LevelObject& object) {
        ObjectCreateInfo& info = object.info;
        info.Read("Name", info.name);
        info.Read("Pos", info.position);
        info.Read("Rotation", info.rotation);
        info.Read("Scale", info.scale);
        // A class with its own size property gets its size from that alone; "Dims" is then not
        // read into dims.
        const PropertyDef* const box = FindBoxProperty(info.objectClass);
        info.Read(box ? box->name : "Dims", object.dims);
    }

    TextFile m_File;
    std::map<std::string, const ClassDef*, std::less<>> m_Classes;
    Level m_Level;
    std::uint32_t m_nSurface = 0;
};

}  // namespace

Level ParseLevel(std::string_view text, std::string_view fileName, std::span<const ClassDef* const> classes) {
    return LevelParser(text, fileName, classes).Parse();
}

}  // namespace host
