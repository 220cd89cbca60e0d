/*
 * Maps the route names of the AI screens to their loaders, and all but the first three also to a
 * role. The loaders are functions, so that no screen's module is fetched before its route asks for
 * it.
 */
import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  AiAssistant: { load: () => import('./assistant/AiAssistant') },

  AiMarketingStack: { load: () => import('./marketing/AiMarketingStack') },
  AiTryOnScreen: {
    // A named export, so it has to be put under `default`, where the loaders' results carry the
    // screen.
    load: async () => ({ default: (await import('./tryOn/AiTryOnStack')).AiTryOnStack }),
  },

  AICenterScreen: { role: 'business_list', load: () => import('./AICenterScreen') },
  OutsideServiceScreen: {
    role: 'business_detail',
    load: () => import('./OutsideServiceScreen'),
  },
  OperationsAssistant: {
    role: 'business_list',
    // Wrapped for the same reason as the try-on stack above.
    load: async () => ({ default: (await import('./operations/OADetailScreen')).OADetailScreen }),
  },
  ReplenishmentSpuOrBackSpuScreen: {
    role: 'business_detail',
    load: () => import('./operations/ReplenishmentSpuOrBackSpuScreen'),
  },
  MoveGoodsSuggestScreen: {
    role: 'business_detail',
    load: () => import('./operations/MoveGoodsSuggestScreen'),
  },
  OAMarketGoodsScreen: {
    role: 'business_detail',
    load: () => import('./operations/OAMarketGoodsScreen'),
  },
  OperationRuleScreen: {
    role: 'plain_editor',
    load: () => import('./operations/OperationRuleScreen'),
  },
});
