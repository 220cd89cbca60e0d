import { defineRoutes } from '../navigation/routeRegistry';

export default defineRoutes({
  CommonScanScreen: { load: () => import('./scan/CommonScanScreen') },
  ImageBrowerScreen: { load: () => import('./picture/ImageBrowerScreen') },
  NewImageBrowerScreen: { load: () => import('./picture/NewImageBrowerScreen') },
  SlideFilterChooseScreen: { load: () => import('./filter/SlideFilterChooseScreen') },
});
