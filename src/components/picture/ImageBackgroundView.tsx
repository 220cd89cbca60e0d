export { ImageBackground as ImageBackgroundView } from 'react-native';
