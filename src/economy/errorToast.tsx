import { showToast } from '../ui/overlays/toasts';
import { picture } from '../ui/pictures/picture';

export function showErrorToast(message = 'Sorry! Something went wrong!'): void {
  const icon = <img src={picture('popup_error')} alt="" style={{ height: 'calc(22 * var(--u))' }} />;
  showToast(message, { background: '#c93a3f', textColor: '#fff', icon });
}
