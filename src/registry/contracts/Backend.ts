import type { Backend as BackendType } from '../../backend/Backend';
import { serviceKey } from '../Registry';

export type Backend = BackendType;
export const Backend = serviceKey<BackendType>('Backend');
