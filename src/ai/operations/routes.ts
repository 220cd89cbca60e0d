/*
 * Maps route names to a role and a loader, and since each loader wraps its import in a function, a
 * screen's module is fetched only once its loader is called.
 */
import { defineRoutes } from '../../navigation/defineRoutes';

export default defineRoutes({
  AICenterScreen: { role: 'business_list', load: () => import('../AICenterScreen') },
  OutsideServiceScreen: {
    role: 'business_detail',
    load: () => import('../OutsideServiceScreen'),
  },
  OperationsAssistant: {
    role: 'business_list',
    // This module exports its screen by name, so the loader wraps it in an object with the
    // `default` key that the other imports bring along.
    load: async () => ({ default: (await import('./OADetailScreen')).OADetailScreen }),
  },
  ReplenishmentSpuOrBackSpuScreen: {
    role: 'business_detail',
    load: () => import('./ReplenishmentSpuOrBackSpuScreen'),
  },
  MoveGoodsSuggestScreen: {
    role: 'business_detail',
    load: () => import('./MoveGoodsSuggestScreen'),
  },
  OAMarketGoodsScreen: {
    role: 'business_detail',
    load: () => import('./OAMarketGoodsScreen'),
  },
  OperationRuleScreen: { role: 'plain_editor', load: () => import('./OperationRuleScreen') },
});
