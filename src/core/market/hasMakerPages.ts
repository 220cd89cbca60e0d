import { stores } from '../stores';

/** Whether the maker's own pages are there: documents, courses, updates, platform binding. Nothing leads to them where not. */
export const hasMakerPages = () => !stores.commonStore?.unreached.manual;
