// A set of file names that don't distinguish case, and the keyword of definition files that fills it.
#pragma once

#include <set>
#include <string>
#include <string_view>

#include "text/Text.h"
#include "user/DefFileFormA.h"

class CFileNameSet {
public:
    bool Contains(std::u16string_view name) const { return m_names.contains(name); }
    /// E_INVALIDARG without a name, E_OBJECT_EXISTS for one that is there already.
    HRESULT Add(std::u16string_view name);

private:
    std::set<std::u16string, LessNoCase> m_names;
};

/// Handles: file "name" "MD5 digest"; (format "ss") with a CFileNameSet as context. Only the digest's form is checked.
HRESULT FileListLoad(const SDefStatement& statement, DefStatementKind kind, void* context);
