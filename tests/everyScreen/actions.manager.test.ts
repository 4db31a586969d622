/*
 * Runs the sweep of `everyAction` over the panels in the manager's menu.
 */
import { everyAction, panelsOf } from './actions'

everyAction(panelsOf('manager'))
