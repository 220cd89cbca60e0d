import { registerRootComponent } from 'expo';
import { AppRegistry } from 'react-native';
import { App } from './App';

AppRegistry.registerComponent('Quillo', () => App);
registerRootComponent(App);
