// Every route of the API. A feature adds a line, and the client knows its requests and answers from then on.
import { accountRoutes } from './account/accountRoutes';
import { profileRoutes } from './account/profile/profileRoutes';
import { renameRoutes } from './account/profile/renameRoutes';
import { uiColourRoutes } from './account/profile/uiColourRoutes';
import { recoveryRoutes } from './account/recovery/recoveryRoutes';
import { signInRoutes } from './account/signIn/signInRoutes';
import { careerRoutes } from './career/careerRoutes';
import { interiorRoutes } from './cockpit/interiorRoutes';
import { rideRoutes } from './cockpit/rides/rideRoutes';
import { creatorRoutes } from './creator/creatorRoutes';
import { quoteRoutes } from './creator/quoteRoutes';
import { supportRoutes } from './creator/supportRoutes';
import { adRoutes } from './economy/ads/adRoutes';
import { containerRoutes } from './economy/containers/containerRoutes';
import { earnRoutes } from './economy/earnGuide';
import { galpaoRoutes } from './economy/galpao/galpaoRoutes';
import { giftRoutes } from './economy/gifts/giftRoutes';
import { mailRoutes } from './economy/mailRoutes';
import { marketRoutes } from './economy/market/marketRoutes';
import { meritRoutes } from './economy/merit/meritRoutes';
import { trunkRoutes } from './economy/trunk/trunkRoutes';
import { wheelRoutes } from './economy/wheel/wheelRoutes';
import { feedbackRoutes } from './feedback/feedbackRoutes';
import { basicPartRoutes } from './garage/basicParts';
import { carRoutes } from './garage/carRoutes';
import { levelCarRoutes } from './garage/levelCars';
import { liveryRoutes } from './garage/liveryRoutes';
import { perfRoutes } from './garage/perfRoutes';
import { presetRoutes } from './garage/presetRoutes';
import { meetRoutes } from './group/meet/meetRoutes';
import { partyRoutes } from './group/party/partyRoutes';
import { rankedRoutes } from './group/ranked/rankedRoutes';
import { tournamentRoutes } from './group/tournaments/tournamentRoutes';
import { voiceRoutes } from './group/voice/voiceRoutes';
import { longRunRoutes } from './live/event500/longRunRoutes';
import { lendaRoutes } from './live/legend/legendRoutes';
import { liveRoutes } from './live/mods/liveRoutes';
import { reportRoutes } from './online/reports';
import { achievementRoutes } from './progress/achievements/achievements';
import { eventRoutes } from './progress/events/eventRoutes';
import { levelRoutes } from './progress/levels/levelRoutes';
import { passe2Routes } from './progress/passe2/passe2Routes';
import { progressRoutes } from './progress/progressRoutes';
import { pushRoutes } from './push/pushRoutes';
import { rankingRoutes } from './ranking/rankingRoutes';
import { sampleRoutes } from './runs/drivingSamples';
import { runRoutes } from './runs/runRoutes';
import { clubRoutes } from './shop/club/clubRoutes';
import { offerRoutes } from './shop/offers/offerRoutes';
import { cardRoutes } from './shop/payments/cardRoutes';
import { pixRoutes } from './shop/payments/pixRoutes';
import { storeRoutes } from './shop/payments/storeRoutes';
import { shopRoutes } from './shop/shopRoutes';
import { collectionRoutes } from './shop/showcases/collectionRoutes';
import { rainbowRoutes } from './shop/showcases/rainbowRoutes';
import { vitrineRoutes } from './shop/showcases/vitrineRoutes';
import { funnelRoutes } from './site/funnel/funnelRoutes';
import { streamRoutes } from './site/stream/streamRoutes';
import { avatarRoutes } from './social/avatars';
import { chatRoutes } from './social/chat/chatRoutes';
import { dropRoutes } from './social/chat/drops/dropRoutes';
import { clanRoutes } from './social/clans/clanRoutes';
import { feedRoutes } from './social/feed/feedRoutes';
import { friendRoutes } from './social/friends/friendRoutes';
import { nameRoutes } from './social/nameRoutes';
import { publicProfileRoutes } from './social/profile/publicProfile';
import { equipeRoutes } from './social/staff/equipeRoutes';
import { suporteRoutes } from './social/staff/suporte/suporteRoutes';
import { identityRoutes } from './standIns/identityRoutes';
import { storeStandInRoutes } from './standIns/storeReceipts';
import { statusRoutes } from './status/statusRoutes';
import { testerRoutes } from './tester/testerRoutes';

/**
 * Keys have the form `METHOD /path`, and each group of routes is spread into one object whose type
 * keeps those literal keys. Two groups with the same key don't clash loudly: the later spread
 * silently replaces the earlier handler, so a new key has to be unique across all groups. An
 * import alone does nothing; without its line here a group is not part of the API. The tests that
 * walk this object send their requests to whatever is added, so a new route must refuse malformed
 * bodies without writing and answer 401 where a session is needed.
 */
export const ROUTES = {
  ...statusRoutes,
  ...liveRoutes,
  ...lendaRoutes,
  ...longRunRoutes,
  ...accountRoutes,
  ...signInRoutes,
  ...recoveryRoutes,
  ...profileRoutes,
  ...renameRoutes,
  ...uiColourRoutes,
  ...identityRoutes,
  ...storeStandInRoutes,
  ...runRoutes,
  ...rankingRoutes,
  ...sampleRoutes,
  ...nameRoutes,
  ...avatarRoutes,
  ...friendRoutes,
  ...rideRoutes,
  ...interiorRoutes,
  ...feedRoutes,
  ...chatRoutes,
  ...dropRoutes,
  ...clanRoutes,
  ...publicProfileRoutes,
  ...reportRoutes,
  ...equipeRoutes,
  ...suporteRoutes,
  ...partyRoutes,
  ...rankedRoutes,
  ...voiceRoutes,
  ...tournamentRoutes,
  ...meetRoutes,
  ...creatorRoutes,
  ...supportRoutes,
  ...quoteRoutes,
  ...pushRoutes,
  ...testerRoutes,
  ...mailRoutes,
  ...giftRoutes,
  ...marketRoutes,
  ...meritRoutes,
  ...wheelRoutes,
  ...earnRoutes,
  ...containerRoutes,
  ...trunkRoutes,
  ...adRoutes,
  ...galpaoRoutes,
  ...progressRoutes,
  ...passe2Routes,
  ...shopRoutes,
  ...vitrineRoutes,
  ...collectionRoutes,
  ...offerRoutes,
  ...clubRoutes,
  ...pixRoutes,
  ...cardRoutes,
  ...storeRoutes,
  ...rainbowRoutes,
  ...carRoutes,
  ...perfRoutes,
  ...levelCarRoutes,
  ...basicPartRoutes,
  ...presetRoutes,
  ...liveryRoutes,
  ...levelRoutes,
  ...achievementRoutes,
  ...eventRoutes,
  ...feedbackRoutes,
  ...careerRoutes,
  ...streamRoutes,
  ...funnelRoutes,
};
