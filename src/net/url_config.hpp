#pragma once

#include <array>
#include <string>

// What a build is made for: it selects among the addresses.
enum class ServerType { local = 1, android = 2, ios = 3 };

struct ServerLine {
    std::string androidServerIp;  // gateways
    std::string iosServerIp;
    std::string localServerIp;
    std::string reportServerIp;  // base of the guild-war report files, with its "/"
    int serverId;
    std::string serverName;
};

// Every address that the client knows. All services of a deployment stand below one base address.
class UrlConfig {
public:
    // `serverId` is the line that the player has chosen, 1 or 2.
    UrlConfig(const std::string& base, const int& serverId);

    std::string getWarReportUrl(const std::string& fileName) const {
        return line().reportServerIp + fileName;
    }
    const std::string& getServerName() const { return line().serverName; }
    const std::string& getIOSGateway() const { return line().iosServerIp; }
    const std::string& getAndroidGateway() const { return line().androidServerIp; }
    const std::string& getLocalGateway() const { return line().localServerIp; }
    const std::string& getGateway(ServerType type) const;
    // Pages, for MobileBridge::addWebView().
    const std::string& getNotice(ServerType type) const;
    const std::string& getActivity(ServerType type) const;
    // One address, or those of the lines joined by "#".
    void setIOSGateway(const std::string& addresses);

    std::array<ServerLine, 2> serverConfig;

    std::string LOCAL_UPDATE_ADRESS, TX_UPDATE_ADRESS, IOS_UPDATE_ADRESS;  // update lists
    std::string LOCAL_RES_ADRESS, TX_RES_ADRESS, IOS_RES_ADRESS;           // bases of the update packages
    std::string UPDATE_TEST_SERVER, UPDATE_TEST_RES;                       // both, for tests of an update
    std::string LOCAL_NOTICE_ADRESS, TX_NOTICE_ADRESS, IOS_NOTICE_ADRESS;
    std::string LOCAL_ACTIVITY_ADRESS, TX_ACTIVITY_ADRESS, IOS_ACTIVITY_ADRESS;
    std::string IOS_GATAWAY_SERVER;  // the map of iOS gateways by installed version
    std::string CHECK_ADRESS;        // the sign-in check
    // Game servers of developers, used without asking a gateway. Empty: there is none.
    std::string TORMEL_ADRESS, OSKA_ADRESS;

private:
    const ServerLine& line() const { return serverConfig[serverId == 1 ? 0 : 1]; }

    const int& serverId;
};
