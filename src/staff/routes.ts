import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  StaffSelectionScreen: { load: () => import('./picker/StaffSelectionScreen') },
  StaffsMultipleScreen: { load: () => import('./picker/StaffsMultipleScreen') },

  StaffEditScreen: { role: 'plain_editor' },
});
