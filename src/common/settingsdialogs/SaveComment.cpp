#include "SaveComment.h"

#include "app/Log.h"
#include "dialogs/DialogRun.h"
#include "dialogs/MessageBox.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t CommentField = 1025;
constexpr std::int32_t TypedLimit = 32;
constexpr std::size_t StoredLimit = 63;

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{
        163, u"註解",
        Column(
            {Text(u"請輸入儲存記錄的註解文字\n※最高３２個全形文字"), Control(PartKind::Edit, CommentField).Sized(420),
             Row({Text({}).Filling(), PushButton(IDOK, u"OK").Sized(90), PushButton(IDCANCEL, u"取消").Sized(90)})})};
    return source;
}

class CSaveCommentDialog : public DialogHandler {
public:
    CSaveCommentDialog(std::uint32_t slot, std::u16string_view title, std::u16string& comment)
        : m_title(Format(u"No.%02u - %s", slot, title)), m_comment(comment) {}

    void OnInit(Dialog& dialog) override {
        dialog.SetTitle(m_title);
        DialogControl& field = dialog.Control(CommentField);
        field.SetTextLimit(TypedLimit);
        field.SetText(m_comment);
        field.SetFocus();
    }
    void OnCommand(Dialog& dialog, std::int32_t id) override {
        if (id == IDOK) {
            m_comment = dialog.Control(CommentField).GetText().substr(0, StoredLimit);
        }
        dialog.End(id);
    }

private:
    std::u16string m_title;
    std::u16string& m_comment;
};

}  // namespace

HRESULT AskSaveComment(std::uint32_t slot, std::u16string_view title, std::u16string& comment) {
    CSaveCommentDialog handler(slot, title, comment);
    Dialog dialog(Template(), handler);
    const std::optional<std::int32_t> answer = RunDialog(dialog);
    if (!answer) {
        return LogFail(E_FAIL);
    }
    return *answer == IDOK ? S_OK : E_CANCELLED;
}
