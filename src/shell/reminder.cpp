#include "shell/reminder.hpp"

#include "config/config_activity.hpp"
#include "shell/session.hpp"

void Reminder::set(const Session& session, Kind kind, Seconds seconds) {
    const NotificationRow* row = session.tables.notification.getVarById(kind);
    if (!row) return;
    const std::string& text = session.model.playerData.isMale() ? row->info1 : row->info2;
    engine().bridge->addNotification(kind, double(seconds) * 1000, row->name, colorFromHex(row->nameColor),
                                     text, colorFromHex(row->infoColor));
}

void Reminder::cancel(Kind kind) { engine().bridge->removeNotification(kind); }
