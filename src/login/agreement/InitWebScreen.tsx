import type { ScreenProps } from '../../navigation/ScreenProps';
import { DocumentScreen } from './DocumentScreen';

interface Params {
  url: string;
  title?: string;
  backHandler?: () => void;
}

/** A web page for who isn't logged in. */
export function InitWebScreen({ navigation, route }: ScreenProps<Params>) {
  return <DocumentScreen navigation={navigation} title="" {...route.params} />;
}
