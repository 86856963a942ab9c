/**
 * Names in analytics, remote configuration and preferences. The texts are fixed, since other systems and stored data
 * use them.
 */
import type { Boost, boosts } from './boosts';

/** Events with the names under which they are sent. */
export const TrackingEvent = {
  appLoading: 'app_loading',
  signupScreen: 'signup_screen',
  editProfile: 'edit_profile',
  ftueStart: 'ftue_start',
  ftueStep: 'ftue_step',
  ftueSkip: 'ftue_skip',
  ftueComplete: 'ftue_complete',
  homeScreen: 'home_screen',
  newGameStart: 'new_game_start',
  newGameCreated: 'new_game_created',
  openGame: 'open_game',
  wordSelectStart: 'word_select_start',
  wordSelected: 'word_selected',
  drawingStart: 'drawing_start',
  drawingComplete: 'drawing_complete',
  firstDrawingSent: 'first_drawing_sent',
  guessStart: 'guess_start',
  guessComplete: 'guess_complete',
  guessGiveup: 'guess_giveup',
  powerupUsed: 'powerup_used',
  playbackStart: 'playback_start',
  playbackSkip: 'playback_skip',
  playbackWatch: 'playback_watch',
  playbackComplete: 'playback_complete',
  chatView: 'chat_view',
  chatSend: 'chat_send',
  drawingShare: 'drawing_share',
  playerInvite: 'player_invite',
  randomMatchQueue: 'random_match_queue',
  shopView: 'shop_view',
  shopW2EPopup: 'shop_w2e_popup',
  deleteGame: 'delete_game',
  blockGame: 'block_game',
  reportGame: 'report_game',
  levelUp: 'level_up',
  adW2EClick: 'ad_w2e_click',
  adW2EShow: 'ad_w2e_show',
  adW2EReward: 'ad_w2e_reward',
  adInterstitialEligible: 'ad_interstitial_eligible',
  adInterstitialShow: 'ad_interstitial_show',
  adBannerLoad: 'ad_banner_load',
  adBannerShow: 'ad_banner_show',
  playerCohort: 'player_cohort',
  playerStats: 'player_stats',
  playerinventory: 'player_inventory',
  appRating: 'appRating',
  colorPurchase: 'color_purchase',
  notificationPermission: 'notification_permission',
  notifPermissionPopup: 'notif_permission_popup',
  eventUnlockPopup: 'event_unlock_popup',
  eventLevelStart: 'event_level_start',
  eventLevelSkip: 'event_level_skip',
  eventLevelComplete: 'event_level_complete',
  eventTimerExtend: 'event_level_extend',
  eventMilestoneComplete: 'event_ms_complete',
  eventPowerupUsed: 'event_powerup_used',
  wsUsageProgression: 'ws_usage_progression',
  wsNaturalProgression: 'ws_natural_progression',
  adRevenue: 'ad_revenue',
  transaction: 'transaction',
  groupUnlockPopup: 'group_unlock_popup',
  createGroup: 'create_group',
  inviteGroup: 'invite_group',
  acceptInviteGroup: 'accept_invite_group',
  rejectInviteGroup: 'reject_invite_group',
  joinGroup: 'join_group',
  removePlayerGroup: 'remove_player_group',
  changeRole: 'change_role',
  deleteGroup: 'delete_group',
  reportGroup: 'report_group',
  openGroup: 'open_group',
  drawingFailGroup: 'drawing_fail_group',
  drawingExpireGroup: 'drawing_expiry_group',
  buyCanvas: 'buy_canvas',
  newQuest: 'quest_new_group',
  questUpdate: 'quest_update_group',
  questComplete: 'quest_complete_group',
  questCollectReward: 'quest_reward_group',
  newWeeklyRace: 'weeklyrace_new_group',
  weeklyRaceUpdate: 'weeklyrace_update_group',
  weeklyRaceComplete: 'weeklyrace_complete_group',
  weeklyRaceCollectReward: 'weeklyrace_reward_group',
  viewGroupScreen: 'ui_nav_group',
  viewRewardCenterScreen: 'ui_nav_reward_center',
  joinGroupScreen: 'ui_nav_join_group',
  inspirationAdded: 'inspiration_added',
  inspirationRemoved: 'inspiration_removed',
  inspirationApplied: 'inspiration_applied',
  viewInspirationFtue: 'ui_nav_inspiration_ftue',
  viewInspirationStore: 'ui_nav_inspiration_store',
  spotlightAdd: 'spotlight_add',
  spotlightView: 'spotlight_view',
  spotlightLike: 'spotlight_like',
} as const;
export type TrackingEvent = (typeof TrackingEvent)[keyof typeof TrackingEvent];

export type TrackingAuthType = 'facebook' | 'apple' | 'anonymous';

export const UiScreen = {
  groupHome: 'group_home',
  groupProfile: 'group_profile',
  groupQuest: 'group_quest',
  groupWeeklyRace: 'group_weekly_race',
  groupChat: 'group_chat',
  home: 'home',
  rewardCenter: 'reward_center',
} as const;
export type UiScreen = (typeof UiScreen)[keyof typeof UiScreen];

export const TrackingFtueStep = {
  wordSelect: 'word_select',
  drawing: 'drawing',
  drawingStart: 'drawing_start',
  drawingSend: 'drawing_send',
  playbackStart: 'playback_start',
  playbackComplete: 'playback_complete',
  guessStart: 'guess_start',
  guessComplete: 'guess_complete',
} as const;
export type TrackingFtueStep =
  (typeof TrackingFtueStep)[keyof typeof TrackingFtueStep] | (typeof boosts)[Boost]['tracking']['firstUse'];

export const EditProfileStep = {
  start: 'start',
  editNameSearch: 'edit_name_search',
  editPhotoStart: 'edit_photo_start',
  editPhotoComplete: 'edit_photo_complete',
  complete: 'complete',
} as const;
export type EditProfileStep = (typeof EditProfileStep)[keyof typeof EditProfileStep];

export type AppRatingPromptType = 'custom' | 'feedback' | 'native';
export type ShareChannel = 'general' | 'save' | 'instagram' | 'facebook' | 'twitter';

export const FtueVariant = { ftue: 'ftue', skipFtue: 'skip_ftue' } as const;
export type FtueVariant = (typeof FtueVariant)[keyof typeof FtueVariant];

export type InterstitialAdPlacement = 'unknown' | 'drawSend' | 'event';
export const rewardedPlacements = ['specialWordsW2E', 'shopCoinsW2E', 'guessGiveUpW2E'] as const;
export type W2EAdPlacement = (typeof rewardedPlacements)[number];
