#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/RunState.h"
#include "foundation/Singleton.h"
#include "shell/Match3Mode.h"

class ABTestManager;
class AmuletsManager;
class AnnouncementManager;
class AttributionObjectScript;
class BoosterShopManager;
class CalendarEventManager;
class Camera;
class Canvas;
class CoinsManager;
class ConnectionManager;
class CooldownManager;
class DecorManager;
class DialogueManager;
class FeaturesManager;
class FriendsManager;
class GameConfig;
class GemsManager;
class IAPManager;
class LoadingController;
class LoadingPlaceholderManager;
class LocalNotificationManager;
class LocalizationTable;
class MailManager;
class PointsManager;
class PrestigeManager;
class RemoteEventManager;
class RemoteSettingsController;
class ReviewsManager;
class Screenshot;
class SeasonalCurrencyManager;
class SeasonalManager;
class SpecialOfferManager;
class TaskManager;
class TeamManager;
class TimeManager;
class TooltipManager;
class TournamentManager;
class WindowManager;
struct AssetBundle;
struct Sprite;

// What is particular about a change of the scene.
struct SceneChange {
  std::function<bool()> canProceed;  // while it says no, the new scene waits and the old one stays in view
  Callback<float> onProgress;        // from 0 to 1
  Callback<> then;                   // once the new scene is active
  bool withLoadingScreen = true;
};

// The one object that lives through every scene. It starts the game step by step, owns every
// long-lived manager and is the only way from one scene to another.
class Core final : public Singleton<Core> {
 public:
  Core();
  ~Core() override;
  void OnCreate() override;
  void OnQuit() override;

  // --- Start
  // Runs the start-up steps once in a run of the game; later calls do nothing. The player's record is
  // the live one, if there is one already, else the stored one.
  void Init();
  // Tells which stage begins: "player_data", "data_resources", "managers".
  Event<std::string> OnCoreInitEvent;

  // --- Managers. LoadAndInitManagers makes them, in their order
  Ref<TooltipManager> tooltipManager;
  Ref<WindowManager> windowManager;
  Ref<CoinsManager> coinsManager;
  Ref<GemsManager> gemsManager;
  Ref<SeasonalCurrencyManager> seasonalCurrencyManager;
  Ref<PointsManager> pointsManager;
  Ref<PrestigeManager> prestigeManager;
  Ref<CooldownManager> cooldownManager;
  Ref<TimeManager> timeManager;
  Ref<Screenshot> screenshot;
  std::unique_ptr<DecorManager> decorManager;
  Ref<DialogueManager> dialogueManager;
  std::unique_ptr<FeaturesManager> featuresManager;
  std::unique_ptr<AmuletsManager> amuletsManager;
  Ref<IAPManager> iapManager;
  Ref<AnnouncementManager> announcementManager;
  Ref<CalendarEventManager> calendarEventManager;
  Ref<FriendsManager> friendsManager;
  Ref<MailManager> mailManager;
  Ref<ConnectionManager> connectionManager;
  Ref<SpecialOfferManager> specialOfferManager;
  Ref<LocalNotificationManager> localNotificationManager;
  Ref<TournamentManager> tournamentManager;
  Ref<LoadingPlaceholderManager> loadingPlaceholderManager;
  Ref<TeamManager> teamManager;
  Ref<SeasonalManager> seasonalManager;
  Ref<BoosterShopManager> boosterShopManager;
  Ref<RemoteEventManager> remoteEventManager;
  Ref<GameConfig> gameConfig;
  std::unique_ptr<ABTestManager> abTestManager;
  Ref<ReviewsManager> reviewsManager;
  Ref<TaskManager> taskManager;
  Ref<RemoteSettingsController> remoteSettingsController;
  Ref<AttributionObjectScript> attributionObjScript;

  // --- Managers that need the internet: friends, mails, the team, tournaments and the season. Once a player is
  // signed in and has won a level, they start together; then the callback comes.
  void InitInternetRequiredManagers(Callback<> onComplete, bool forceInit = false);
  // For who plays without a connection: as soon as there is one.
  void InitManagersOnceOnline();
  // On the other store's build, which has no cloud, events come with the game.
  void InitAmazonRequiredManagers(Callback<> onComplete);
  // Another player has signed in: new managers, which wait to be started.
  void ReAddAllInternetRequiredManagers(Callback<> onComplete = {});
  // Tells for which one the callback waits: "init_friend_manager", "init_mail_manager" and so on.
  Event<std::string> OnInternetReqManagerInitEvent;

  // --- Canvases over every scene: windows below, tooltips and the loading screen above
  Ref<SceneObject> overlayCanvas;
  Ref<SceneObject> secondOverlayCanvas;
  Ref<Canvas> overlayCanvasParent;
  Ref<SceneObject> topLayerCanvasGO;
  Ref<Canvas> topLayerCanvas;
  Ref<SceneObject> templatesContainer;
  Ref<SceneObject> loadingScreen;
  Ref<LoadingController> loadingController;
  Ref<SceneObject> localizationTable;
  // For what is asked before the player's record is read.
  void SpeakLanguageOfDevice();

  // --- Pictures by name; none when a name is missing
  // A player's face by its name, or the picture of their social account; with neither it's the outline of a head.
  void GetProfileSprite(const std::string& profileFaceName, const std::string& socialId,
                        Callback<const Sprite*, std::string> onComplete) const;
  const Sprite* WindowSprite(std::string_view name) const;
  const Sprite* IconSprite(std::string_view name) const;
  // From the windows' pictures, or else the icons.
  const Sprite* PictureOf(std::string_view name) const;
  std::map<std::string, const Sprite*, std::less<>> windowAtlas;
  std::map<std::string, const Sprite*, std::less<>> iconsAtlas;

  // --- Scenes
  // Changes the scene in the background. A request during a change is dropped, and one for a scene with a fault
  // leaves the old one.
  void LoadScene(int scene, SceneChange change = {});
  bool isLoadingScene = false;
  // From home or a level, once no other change is under way and nobody speaks: there Play finds out whose record
  // counts.
  void ReturnToTitle();
  // The running scene's main camera.
  Ref<Camera> cameraMain;

  // --- Input
  bool BlockInput() const { return blockInput; }
  void SetBlockInput(bool blocked);
  // What takes taps all the same, with all below it.
  void SetUnblockableObject(SceneObject* target);
  void RemoveUnblockableObject(SceneObject* target);
  void ClearUnblockableObjects();

  // --- Data tables
  // Takes the tables of a downloaded package over and remembers where it came from, so that the next
  // start finds them again.
  void LoadBundleData(const std::string& address, const std::string& hash, const AssetBundle& bundle);
  bool doneBundle = true;

  // --- What is known of the player
  bool organicPlayer = false;
  std::string mediaSource;
  bool IsSpenderBaseOnStatus() const;
  // Holds a monthly pass.
  bool IsPremiumUser() const;
  // They know how rooms are furnished.
  bool AlreadyCompleteOnboarding() const;
  // Opens a letter to us, with what we need to know of this device.
  void ReportProblem() const;

  // --- Of the run, not of the object
  static RunState<bool> alreadyInit;
  static RunState<bool> isQuitting;
  static RunState<bool> hasSentLoginEvent;
  static RunState<bool> hasInitInternetRequiredManagers;
  static RunState<bool> hasInitAmazonRequiredManagers;
  static RunState<Match3Mode> M3GameMode;
  // Ids and targets of tweens that live through a change of scene.
  static RunState<std::vector<std::string>> globalTweens;
  static RunState<std::vector<Ref<Object>>> globalTweenTargets;

 private:
  // --- The steps of the start, in their order
  void LoadGameDetails();
  void InitPlayerData();
  LocalizationTable& OpenLanguages();
  void SetLanguage();
  void LoadDataResources();
  void OpenKeptTables();
  void LoadAtlases();
  void InitBackend();
  void SetCameraAndCanvases();
  void SetUtilityObjects();
  void LoadAndInitManagers();
  void OnBackendInitialized(int status);
  void OnConnectionChanged(bool isThere);
  void OnUserSignedIn();
  void InitAttribution();

  Routine<> FollowLink();
  RunningRoutine followedLink;
  void OnDynamicLinkReceived(std::string address);
  void OnInvited(const std::string& inviter);

  Routine<> InitInternetRequiredManagersCor(Callback<> onComplete);
  Routine<> AwaitConnection();
  RunningRoutine awaitedConnection;
  Routine<> InitAmazonRequiredManagersCor(Callback<> onComplete);

  Routine<> AsynchronousLoad(int scene, SceneChange change);
  Routine<> LoadTitle();
  void OnSceneLoaded(int) { hasNewScene = true; }

  bool isInitializing = false;
  bool hasNewScene = false;
  bool blockInput = false;
  std::vector<Ref<SceneObject>> unblockableObjects;
};
