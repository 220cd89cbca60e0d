/*
 * Registers the screens of this folder with the navigation, each under the name by which others
 * navigate to it. An entry joins a loader with an optional place, role or modal flag. The imports
 * stand inside functions, so a screen's module isn't loaded until its loader is called.
 */
import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  SidePage: { place: 'drawer', load: () => import('./drawer/SidePage') },
  Rail: { place: 'rail', isModal: true, load: () => import('./rail/Rail') },
  IndexTabScreen: { role: 'home_root', load: () => import('./IndexTabScreen') },
  QuickFuncListScreen: { role: 'business_list', load: () => import('./quick/QuickFuncListScreen') },
  TodoListScreen: { role: 'business_list', load: () => import('./todo/TodoListScreen') },
  QuickFuncOrderScreen: {
    role: 'plain_editor',
    // `blockEditorContextChange` looks for the role 'bill_editor', so an open screen with this
    // role doesn't make it refuse.
    load: () => import('./quick/QuickFuncOrderScreen'),
  },
  NewbieTaskScreen: { role: 'business_list', load: () => import('./newbie/NewbieTaskScreen') },
  OldLedgerScreen: { role: 'business_list', load: () => import('./newbie/OldLedgerScreen') },
  NewbieTaskDoneScreen: { load: () => import('./newbie/NewbieTaskDoneScreen') },
  NewFeatureScreen: { load: () => import('./features/NewFeatureScreen') },
  UseGuideScreen: { load: () => import('./features/UseGuideScreen') },
  IncrementalUpgradeScreen: { load: () => import('./updates/IncrementalUpgradeScreen') },

  IndexScreen: { place: 'tab', load: () => import('./IndexScreen') },

  GlobalSearchScreen: { role: 'business_list', load: () => import('./search/GlobalSearchScreen') },
});
