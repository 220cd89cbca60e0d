export { download as keepFile } from './download.web';
