import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({});
