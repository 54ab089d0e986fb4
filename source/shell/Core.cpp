/*
 * Brings the game up once in a run, and writes its last state when it quits. Init goes from the
 * player's data to the language, the resources, the canvases and at last the managers, because
 * later steps use what earlier ones made. Most managers are components on Core's own object, some
 * are plain objects that it owns, and a few come from templates. The static flags tell the rest of
 * the game how far the start has come.
 */
#include "shell/Core.h"

#include "backend/bundles/LanguagePack.h"
#include "backend/config/ABTestManager.h"
#include "backend/config/ConnectionManager.h"
#include "backend/config/FeaturesManager.h"
#include "backend/config/GameConfig.h"
#include "backend/config/RemoteSettingsController.h"
#include "developer/DebugPanelController.h"
#include "economy/boosters/AmuletsManager.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PointsManager.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "economy/offers/BoosterShopManager.h"
#include "economy/offers/SpecialOfferManager.h"
#include "economy/shop/IAPManager.h"
#include "engine/Canvas.h"
#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Screen.h"
#include "engine/Templates.h"
#include "events/RemoteEventManager.h"
#include "events/announcements/AnnouncementManager.h"
#include "events/calendar/CalendarEventManager.h"
#include "events/daily/DailyReward.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/CooldownManager.h"
#include "foundation/SaveManager.h"
#include "services/AttributionObjectScript.h"
#include "services/LocalNotificationManager.h"
#include "services/ReviewsManager.h"
#include "services/Screenshot.h"
#include "services/WrapperClass.h"
#include "shell/Answers.h"
#include "shell/Constants.h"
#include "shell/LoadingPlaceholderManager.h"
#include "shell/SaveWatch.h"
#include "shell/Settings.h"
#include "shell/TimeManager.h"
#include "shell/TooltipManager.h"
#include "shell/language/Language.h"
#include "shell/language/LocalizationTable.h"
#include "shell/title/LoadingController.h"
#include "shell/windows/WindowManager.h"
#include "social/friends/FriendsManager.h"
#include "social/inbox/MailManager.h"
#include "social/teams/TeamManager.h"
#include "social/tournaments/TournamentManager.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/prestige/PrestigeManager.h"
#include "vaza/tasks/TaskManager.h"

template struct Registered<Core>;

RunState<bool> Core::alreadyInit;
RunState<bool> Core::isQuitting;
RunState<bool> Core::hasSentLoginEvent;
RunState<Match3Mode> Core::M3GameMode;
// Begins with the id that AudioManager gives its fades.
RunState<std::vector<std::string>> Core::globalTweens(std::vector<std::string>{"global"});
RunState<std::vector<Ref<Object>>> Core::globalTweenTargets;

// Defined here, where the includes make the managers' types complete, as a unique_ptr needs in
// order to delete what it owns.
Core::Core() = default;
Core::~Core() = default;

void Core::Init() {
  // Two flags, because alreadyInit turns true at the very end: a call that comes while the steps
  // still run is stopped by isInitializing.
  if (*alreadyInit || isInitializing) return;
  isInitializing = true;
  object->name = "Core";
  Answers::Give();
  LoadGameDetails();
  OnCoreInitEvent("player_data");
  // Before SetLanguage, which reads the chosen language from the player's data and may write it
  // there.
  InitPlayerData();
  SetLanguage();
  OnCoreInitEvent("data_resources");
  LoadDataResources();
  LoadAtlases();
  InitBackend();
  // Before the next two steps: the loading screen hangs on the top canvas and the dialogues on the
  // overlay.
  SetCameraAndCanvases();
  SetUtilityObjects();
  OnCoreInitEvent("managers");
  LoadAndInitManagers();
  if (Settings::isDebugBuild()) DebugPanelController::Open();
  InitAttribution();
  isInitializing = false;
  *alreadyInit = true;
  SaveManager::playerData().isWindowed = false;
  // One save at the end also keeps the raised session count and a language picked at the first
  // start.
  SaveManager::SaveGame();
}

void Core::InitPlayerData() {
  // Data that is loaded already stays, since loading again would replace it; the session is
  // counted either way.
  if (!SaveManager::IsLoaded()) SaveManager::Init(SaveManager::LoadGame());
  ++SaveManager::playerData().todayTotalSession;
}

namespace {

std::string LanguageOfDevice(const LocalizationTable& table) {
  static const std::map<std::string, const char*> codes{
      {"ar", "AR"}, {"cs", "CS"}, {"da", "DA"}, {"nl", "NL"}, {"fr", "FR"}, {"de", "DE"},
      {"id", "ID"}, {"it", "IT"}, {"ja", "JP"}, {"pl", "PL"}, {"pt", "PT"}, {"ru", "RU"},
      {"es", "ES"}, {"sv", "SV"}, {"tr", "TR"}, {"uk", "UK"}, {"vi", "VI"}};
  // The table's codes are not always the device's in capitals: "ja" becomes "JP". A language that
  // is not listed, or that the table lacks, gives "EN".
  const auto code = codes.find(Device::Language());
  return code != codes.end() && table.Has(code->second) ? code->second : "EN";
}

}  // namespace

LocalizationTable& Core::OpenLanguages() {
  // Made by whichever caller comes first, and kept through scene changes; later calls get the same
  // table.
  if (!localizationTable) {
    localizationTable = SceneObject::Make("Localization Table");
    localizationTable->MakePersistent();
    localizationTable->Add<LocalizationTable>();
  }
  return *localizationTable->Get<LocalizationTable>();
}

void Core::SpeakLanguageOfDevice() {
  LocalizationTable& table = OpenLanguages();
  const std::string language = LanguageOfDevice(table);
  // Changes the table alone: the saved language and the preferences stay as they are. Falls back
  // to "EN" when the language's pack can't be installed.
  table.SetCurrentLanguage(LanguagePack::InstallKept(language) ? language : "EN");
}

// The device's language at the first start, then the one that the player chose.
void Core::SetLanguage() {
  LocalizationTable& table = OpenLanguages();
  // A reference into the player's data, so assigning to it changes what will be saved.
  std::string& language = SaveManager::playerData().currentLanguage;
  // Noted before the language is filled in, or the log below would never report a first start.
  const bool isFirstStart = language.empty();
  if (isFirstStart) language = LanguageOfDevice(table);
  Log::Debug((isFirstStart ? "Saved Language not found, checking system...\nLanguage : "
                           : "Saved Language found...\nLanguage : ") +
             language);
  Preferences::SetText(Constants::PP_LANGUAGE, language);
  Preferences::SetText(Constants::PP_BOARD_LANGUAGE, Language::NameOf(language));
  table.SetCurrentLanguage(language);
}

void Core::SetCameraAndCanvases() {
  // Both canvases share a layer, so the order decides: 9999 lies above 9998, and the loading
  // screen covers what is on the overlay.
  const auto makeCanvas = [](const char* name, int order) {
    SceneObject* canvas = Templates::Make("AllScene/Overlay Canvas");
    canvas->name = name;
    canvas->MakePersistent();
    canvas->Get<Canvas>()->sortingLayer = SortingLayer::TopLayerCanvas;
    canvas->Get<Canvas>()->sortingOrder = order;
    return canvas;
  };
  SceneObject* overlay = makeCanvas("Overlay Canvas", 9998);
  overlayCanvasParent = overlay->Get<Canvas>();
  // The template must have at least two children in this order; at() throws if one is missing.
  overlayCanvas = overlay->Children().at(0);
  secondOverlayCanvas = overlay->Children().at(1);
  topLayerCanvasGO = makeCanvas("Top Layer Canvas", 9999);
  topLayerCanvas = topLayerCanvasGO->Get<Canvas>();
}

void Core::SetUtilityObjects() {
  templatesContainer = SceneObject::Make("Templates Container");
  templatesContainer->MakePersistent();
  loadingScreen = Templates::Make("AllScene/Loading Screen", topLayerCanvasGO);
  // Stays hidden until somebody needs it, though its controller is fetched right away.
  loadingScreen->SetActive(false);
  loadingController = loadingScreen->Get<LoadingController>();
}

// The order counts: later managers ask earlier ones.
void Core::LoadAndInitManagers() {
  // Takes the manager's type from the Ref it is given, adds such a component to Core's object and
  // stores it there.
  const auto add = [this]<class T>(Ref<T>& manager) { manager = object->Add<T>(); };
  featuresManager = std::make_unique<FeaturesManager>();
  add(tooltipManager);
  add(windowManager);
  add(coinsManager);
  // Each currency is set up before the next manager is added, so a later one finds it ready.
  coinsManager->Init();
  add(gemsManager);
  gemsManager->Init();
  add(seasonalCurrencyManager);
  seasonalCurrencyManager->Init();
  add(pointsManager);
  pointsManager->Init();
  add(cooldownManager);
  add(timeManager);
  object->Add<SaveWatch>();
  add(screenshot);
  add(connectionManager);
  // Subscribed as soon as the connection exists, before the friends, mail and teams are added.
  connectionManager->BackendConnectionChanged.Add(this, &Core::OnConnectionChanged);
  add(friendsManager);
  add(mailManager);
  amuletsManager = std::make_unique<AmuletsManager>();
  add(specialOfferManager);
  add(localNotificationManager);
  add(tournamentManager);
  add(teamManager);
  add(seasonalManager);
  add(boosterShopManager);
  add(remoteEventManager);
  add(remoteSettingsController);
  add(taskManager);
  taskManager->Init();
  add(iapManager);
  add(announcementManager);
  add(calendarEventManager);
  calendarEventManager->Init();
  // Hangs on the overlay canvas, which is persistent, so it needs no call of its own as the
  // placeholders below do.
  SceneObject* dialogues = Templates::Make("AllScene/DialogueManager", overlayCanvas);
  dialogueManager = dialogues->Get<DialogueManager>();
  dialogues->SetActive(false);
  decorManager = std::make_unique<DecorManager>();
  add(prestigeManager);
  prestigeManager->InitReward();
  abTestManager = std::make_unique<ABTestManager>();
  // Furniture costs what the rooms were made for, whether the cloud answers or not.
  abTestManager->SetValue(Constants::AB_ROOMPRICE, "1");
  // Needs the ABTestManager made just above.
  add(reviewsManager);
  SceneObject* placeholders = Templates::Make("AllScene/LoadingPlaceholderManager");
  placeholders->MakePersistent();
  loadingPlaceholderManager = placeholders->Get<LoadingPlaceholderManager>();
  WrapperClass::Init();
  DailyReward::SubscribeToEventBus();
}

void Core::InitAttribution() {
  SceneObject* listener = Templates::Make("AllScene/AttributionObject");
  listener->MakePersistent();
  attributionObjScript = listener->Get<AttributionObjectScript>();
}

void Core::OnQuit() {
  Preferences::SetInt("Screenmanager Resolution Width", static_cast<int>(Screen::Pixels().x));
  Preferences::SetInt("Screenmanager Resolution Height", static_cast<int>(Screen::Pixels().y));
  Preferences::SetInt("Screenmanager Is Fullscreen mode", 1);
  // Finishes the save before isQuitting is set, so code that runs in it and asks the flag still
  // sees a running game.
  SaveManager::Finish();
  *isQuitting = true;
}
