import { FtueProgressService, FtueStep } from '../../../../registry/contracts/FtueProgressService';
import { service } from '../../../../registry/services';

/** Whether newcomers are still told what each canvas means. */
export function isCoachingDue(): boolean {
  const { doneSteps } = service(FtueProgressService);
  return doneSteps.includes(FtueStep.groupLobbyFtue) && !doneSteps.includes(FtueStep.groupSlotsFtue);
}
