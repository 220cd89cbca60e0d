import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  AiAssistant: { load: () => import('./assistant/AiAssistant') },
});
