/*
 * Starts the app with Gallery as its root component.
 */
import { registerRootComponent } from 'expo';
import { Gallery } from './Gallery';

registerRootComponent(Gallery);
