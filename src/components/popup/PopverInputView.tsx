export { Popover as PopverInputView, type PopoverHandle as PopverInputHandle } from './Popover';
