/*
 * Takes the application's version from its Expo configuration.
 */
import app from '../../app.json';

export const appVersion = app.expo.version;
