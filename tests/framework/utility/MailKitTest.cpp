#include "framework/utility/MailKit.h"
#include "engine/assets/Assets.h"
#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "framework/App.h"
#include "framework/language/LocalizationKit.h"
#include "kit/Player.h"
#include "kit/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace game
{

struct MailKitTest : testing::Test
{
    Player player;
    LocalizationKit localization{"Texts"};

    MailKitTest()
    {
        App::Localization = &localization;
        Assets::AddFolder("../../assets");
        ThisDevice().language = "pt-BR";
    }
    ~MailKitTest() override
    {
        App::Localization = nullptr;
        ThisDevice().language = "en";
    }
};

TEST_F(MailKitTest, DraftBeginsWithDeviceInfo)
{
    TemporaryFolder folder;
    Files::Write(folder.path + "/Resources/build_info.txt", "1.2-34");
    Assets::AddFolder(folder.path);
    localization.ChangeLanguage(ILLanguage::Japanese);
    MailKit().SendMailByMailApp({"help@pondlight.example", "b@pondlight.example"}, "a b+c", "池 & co", "7",
                                "x1");
    EXPECT_EQ(ThisDevice().openedLink,
              "mailto:help@pondlight.example,b@pondlight.example?subject=a%20b%2Bc&body="
              "--------------------%0AUSER_ID%3A7%0AVERSION%3A1.2%0ADEVICEID%3Ax1%0ACOUNTRY%3ABR%0A"
              "LANGUAGE%3AJapanese%0APlatform%3AUnsupported%0A%0A%E6%B1%A0%20%26%20co");
}

TEST_F(MailKitTest, MissingServerIsAnError)
{
    MailKit mail;
    Future<MailKit::SendCompleted> sent = mail.SendMailTo("7", {"a@b", {"c@d"}, "", ""}, "secret");
    ASSERT_TRUE(sent.Done());
    EXPECT_EQ(sent.Result()->error, "builtinInfo in GameSetting.json has no smtpHost");
    EXPECT_EQ(sent.Result()->userToken, "AP_Comment【7】");
}

} // namespace game
