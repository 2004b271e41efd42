// How values are read from the cadastral office's XML files.
#pragma once

#include "foundation/number.h"
#include "foundation/record.h"

// Takes the content of an element. One that isn't there leaves the value as it was: the office can tell one building
// in several elements.
inline void take(XmlNode element, quint32 &value)
{
    if (element)
        value = uintFromXml(element.raw());
}

inline void take(XmlNode element, quint64 &value)
{
    if (element)
        value = uint64FromXml(element.raw());
}

inline void take(XmlNode element, QDateTime &value)
{
    if (element)
        dateTimeFromXml(element.raw(), value);
}

// Without the blanks and line ends that only lay out the file.
template <int N> void take(XmlNode element, Text<N> &value)
{
    if (element)
        value = *element.raw() ? element.text().trimmed() : QString();
}

// "a" is yes, "n" or nothing is no.
inline void take(XmlNode element, bool &value)
{
    if (!element)
        return;
    const char answer = *element.raw();
    value = answer == 'a' || (value && answer != 'n' && answer != 0);
}

// The next element of the same name: couples have two birth numbers and two addresses.
inline XmlNode nextOf(XmlNode element)
{
    return XmlNode(element.handle().next_sibling(element.tag()));
}

// Reads each child of that name into a new item of the list.
template <class Item, class Read> void readEach(XmlNode container, const char *tag, std::vector<Item> &list, Read read)
{
    const auto children = container.handle().children(tag);
    if (list.empty())
        list.reserve(std::size_t(std::distance(children.begin(), children.end())));
    for (const pugi::xml_node child : children)
        read(XmlNode(child), list.emplace_back());
}

// The same for items that can only be read with the territory of their sheet.
template <class Item>
void readEach(XmlNode container, const char *tag, quint32 territory, std::vector<Item> &list,
              std::type_identity_t<void (*)(XmlNode, quint32, Item &)> read)
{
    readEach(container, tag, list, [=](XmlNode child, Item &item) { read(child, territory, item); });
}
