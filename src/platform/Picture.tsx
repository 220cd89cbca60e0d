export { Image as Picture } from 'react-native';
