import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({});
