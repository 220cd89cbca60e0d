import zhHansCn from '../../resource/texts/zhHansCn';
import { i18n } from './i18n';

/** What `start.ts` lacks. It comes before the first part of the application that `import()` loads. */
i18n.store({ [i18n.defaultLocale]: zhHansCn });
