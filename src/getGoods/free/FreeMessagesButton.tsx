import { useNavigation } from '@react-navigation/native';
import { MessageCenterButton } from '../../home/tabBar/headerButtons';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** The messages, with a mark while some are unread. */
export function FreeMessagesButton() {
  const navigation = useNavigation<ScreenProps['navigation']>();
  return <MessageCenterButton onPress={() => navigation.navigate('MessageCenterScreen')} />;
}
