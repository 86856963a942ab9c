import { Timestamp } from 'firebase/firestore';
import { HostedForm } from '../shared/HostedForm';

/** As the game's own client has the documents of the project. */
export const hostedForm = new HostedForm(Timestamp);
