import { defineRoutes } from '../navigation/defineRoutes';
import { UnavailableScreen } from '../navigation/UnavailableScreen';

export default defineRoutes({
  UnavailableScreen: { role: 'business_detail', screen: UnavailableScreen },
  NewImageBrowerScreen: {
    role: 'native_fullscreen',
    load: async () => ({
      default: (await import('./picture/NewImageBrowserScreen')).NewImageBrowserScreen,
    }),
  },
  PDFScreen: { role: 'native_fullscreen', load: () => import('./document/PDFScreen') },
  SlideFilterChooseScreen: { load: () => import('./filter/SlideFilterChooseScreen') },
});
